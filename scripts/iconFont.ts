import { writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import type { Plugin } from 'vite'

const FILE = 'icons.woff2'

/** The control kit writes its icon font into a style sheet, and the first page would have to wait for it. */
export const iconFont = (): Plugin => ({
  name: 'icon-font',
  apply: 'build',
  enforce: 'pre',
  transform(css, id) {
    const [source, data] = (id.endsWith('/vant/es/icon/index.css') && css.match(/src:url\(data:font\/woff2[^,]*,([^)]+)\)[^}]*/)) || []
    if (!source) return
    writeFileSync(join(dirname(id), FILE), data!, 'base64')
    return css.replace(source, `src:url(./${FILE})`)
  },
})
