import { createApp, h, nextTick, reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import SafeHtml from './SafeHtml.vue'
import TextEditor from './TextEditor.vue'
// The editor fetches it when it opens, which on a busy computer takes longer than a test waits.
import './richText'

// It needs a real browser, where a journey tests it.
vi.mock('@/common/safeHtml', () => ({ safeHtml: (html: string) => html }))

/** A page that stores what the editor reports, and hands it back. */
async function openForm(html: string) {
  const form = reactive({ html, text: '' })
  const render = () => h(TextEditor, { ref: 'editor', value: form.html, onGetContents: contents => Object.assign(form, contents) })
  const place = document.createElement('div')
  const page = createApp({ render }).component('SafeHtml', SafeHtml).mount(place)
  const shown = await vi.waitUntil(() => place.querySelector('[role=textbox]'))
  return { form, shown, editor: page.$refs.editor as InstanceType<typeof TextEditor> }
}

it('reports each change, and leaves the text alone that comes back', async () => {
  vi.setSystemTime('2026-01-01')
  const { form, shown, editor } = await openForm('<p>开工：</p><p><br></p>')
  const line = shown.firstChild
  editor.insertDate()
  await nextTick()
  expect(form.html).toBe('<p>开工：</p><p>2026年1月1日</p>')
  expect(shown.firstChild).toBe(line)
})

it('keeps the layout of texts written elsewhere', async () => {
  const html = '<p style="text-align: center;"><span style="color: red; font-size: 20px;">通知</span></p>'
    + '<p><br></p><p><img src="https://example.com/a.png"></p><ul><li><p><strong>安全帽</strong></p></li></ul>'
  const { form, editor } = await openForm(html)
  editor.getContents()
  expect(form.html).toBe(html)
})

it('undoes what was cleared by hand, not what the page has put there', async () => {
  const { form, shown, editor } = await openForm('<p>草稿</p>')
  editor.insertDate()
  editor.clear()
  expect(form).toEqual({ html: '', text: '' })
  editor.undo()
  expect(form.text).toContain('草稿')

  form.html = '<p>新通知</p>'
  await nextTick()
  editor.undo()
  expect(shown.textContent).toBe('新通知')
})
