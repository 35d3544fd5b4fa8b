/**
 * The page that shows a Word document. Documents come from anywhere, so the app keeps this page in a frame that can
 * reach neither the app nor its storage.
 */
import { renderAsync } from 'docx-preview'
import { followLinks } from './links'
import { lineUpPictures, shrinkPictures } from './pictures'
import { readDocument } from './readDocument'
import { reflow } from './reflow'
import { zoomWithFingers } from './zoom'

const view = document.getElementById('view')!
const paper = document.getElementById('paper')!
const status = document.getElementById('status')!

async function show(params: URLSearchParams) {
  const { content, openLink } = await readDocument(params)
  await renderAsync(content, paper, undefined, {
    className: 'office-docx',
    useBase64URL: true,
    ignoreWidth: true,
    ignoreHeight: true,
    // Web pages embedded in the document.
    renderAltChunks: false,
  }).catch(cause => { throw new Error('文档预览失败', { cause }) })
  followLinks(paper, openLink)
  status.remove()
  zoomWithFingers(view, paper)
  reflow(paper)
  lineUpPictures(paper)
  shrinkPictures(paper)
}

show(new URLSearchParams(location.search)).catch((error: Error) => {
  console.warn(error)
  status.textContent = error.message
  status.className = 'failed'
})
