import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { build, type Plugin, type Rolldown } from 'vite'

const FOLDER = 'src/wordPreview'
const PAGE = 'wordPreview.html'

/** Builds the page that shows Word documents. It carries its script inside: a frame cut off from the app may load none. */
export function wordPreview(): Plugin {
  let target: string | string[] | false

  async function writePage() {
    const built = await build({
      configFile: false,
      logLevel: 'warn',
      build: { target, write: false, rolldownOptions: { input: `${FOLDER}/main.ts`, output: { format: 'iife' } } },
    }) as Rolldown.RolldownOutput
    const script = built.output[0].code.replaceAll('</script', '<\\/script')
    const hash = createHash('sha256').update(script).digest('base64')
    // No other script runs, whatever a document contains.
    const policy = `script-src 'sha256-${hash}'`
    return readFileSync(`${FOLDER}/${PAGE}`, 'utf8')
      .replace('<head>', () => `<head>\n    <meta http-equiv="Content-Security-Policy" content="${policy}">`)
      .replace('</body>', () => `<script>${script}</script>\n  </body>`)
  }

  return {
    name: 'word-preview',
    configResolved({ build }) {
      target = build.target
    },
    configureServer({ middlewares }) {
      middlewares.use(`/${PAGE}`, (_request, response, next) => {
        writePage().then(page => response.setHeader('Content-Type', 'text/html').end(page), next)
      })
    },
    async generateBundle() {
      this.emitFile({ type: 'asset', fileName: PAGE, source: await writePage() })
    },
  }
}
