/*
 * Gives the development server and the finished build the same two small HTML pages. Both ways go
 * through `write`, which needs the server address, and `configResolved` stores that before Vite
 * calls either of the other two hooks. Each page is only a shell: its inline script asks the
 * server for the agreement's text when somebody opens it, so a changed text needs no new build.
 */
import { createHash } from 'node:crypto'
import type { Plugin } from 'vite'

const pages = [
  { path: 'hybrid/html/userAgree.html', title: '服务协议', kind: 'service' },
  { path: 'hybrid/html/userPrivacy.html', title: '隐私政策', kind: 'private' },
]

/** Writes the agreements' plain web pages, for places where the app itself isn't at hand, such as its entry in a store. */
export function agreementPages(): Plugin {
  let server: string

  return {
    name: 'agreement-pages',
    configResolved({ env }) {
      server = env.VITE_BASE_URL ?? ''
    },
    configureServer({ middlewares }) {
      for (const page of pages) {
        middlewares.use(`/${page.path}`, (_request, response) => {
          response.setHeader('Content-Type', 'text/html').end(write(page, server))
        })
      }
    },
    generateBundle() {
      // `emitFile` belongs to the bundler's plugin context, which arrives as `this`; an arrow
      // function would lose it.
      for (const page of pages) this.emitFile({ type: 'asset', fileName: page.path, source: write(page, server) })
    },
  }
}

function write({ title, kind }: typeof pages[number], server: string) {
  const script = `
      fetch('${server}/api/agreement/show/${kind}', { method: 'POST' })
        .then(answer => answer.json())
        .then(({ data }) => { document.querySelector('main').innerHTML = data.content ?? '' })
        .catch(console.error)
    `
  // The browser hashes exactly what stands between the script tags, line breaks and indentation
  // included. Put `script` into the page unchanged, or the policy blocks it.
  const hash = createHash('sha256').update(script).digest('base64')
  // No other script runs, whatever the agreement's HTML holds.
  const policy = `script-src 'sha256-${hash}'; frame-src 'none'; form-action 'none'`

  return `<!doctype html>
<html lang="zh-Hans">
  <head>
    <meta charset="UTF-8">
    <meta http-equiv="Content-Security-Policy" content="${policy}">
    <meta name="viewport" content="width=device-width, initial-scale=1, viewport-fit=cover">
    <title>${title}</title>
    <style>
      body { margin: 16px; color: #1f2d33; font: 15px/1.7 -apple-system, 'PingFang SC', 'Noto Sans SC', sans-serif }
      img { max-width: 100% }
    </style>
  </head>
  <body>
    <main></main>
    <script>${script}</script>
  </body>
</html>
`
}
