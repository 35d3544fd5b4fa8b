import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { SourceMap } from 'node:module'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { build, type Plugin, type Rolldown } from 'vite'
import { pageTable } from '../../src/pages'
import { menuWays } from './menu'

/** For each page the pages that its code names, itself or in what it imports. */
export type Links = Map<string, Set<string>>

/** For each code of the home menu, or of a menu below it, the page that it opens. */
export type MenuPages = Map<string, string>

export type App = Awaited<ReturnType<typeof buildApp>>

/** Builds the app for development, because only then does Vue give its warnings. */
export async function buildApp() {
  const dist = mkdtempSync(join(tmpdir(), 'tandrel-walk-'))
  process.on('exit', () => rmSync(dist, { recursive: true }))
  const links: Links = new Map()
  const menu: MenuPages = new Map()
  Object.assign(process.env, { NODE_ENV: 'development', VITE_TEST_ANSWERS: 'on' })
  await build({
    mode: 'development',
    logLevel: 'error',
    plugins: [readLinks(links, menu)],
    build: { outDir: dist, emptyOutDir: true, minify: false, sourcemap: true },
  })

  /** An error's first line, with the place in the app's own code that it came from. */
  function describe(error: string) {
    const places = [...error.matchAll(/\/assets\/([^\s:]+\.js):(\d+):(\d+)/g)].map(([, file, line, column]) => {
      const map = new SourceMap(JSON.parse(readFileSync(join(dist, 'assets', `${file}.map`), 'utf8')))
      const entry = map.findEntry(Number(line) - 1, Number(column) - 1)
      return 'originalSource' in entry ? `${relative('', join(dist, 'assets', entry.originalSource))}:${entry.originalLine + 1}` : ''
    })
    return `${error.split('\n')[0]!.trim()} ${places.find(place => place.startsWith('src/')) ?? ''}`.trim()
  }

  return { dist, links, menu, describe }
}

const routeOf = (file: string) => file.match(/\/src\/(pages\/[^?]+)\.vue$/)?.[1]

function readLinks(links: Links, menu: MenuPages): Plugin {
  return {
    name: 'page-links',
    generateBundle() {
      for (const file of this.getModuleIds()) {
        const route = routeOf(file)
        if (route) links.set(route, new Set(routesNamed(this, file, menu)))
      }
    },
  }
}

/** Written as `jiaban: () => openPage('/pages/…` or `jiaban: { route: '/pages/…`. */
const codes = menuWays.map(([code]) => code).join('|')
const menuEntry = new RegExp(`\\b(${codes}): (?:{\\s*route: )?[^'"\`:]{0,60}["'\`]/?(pages/[\\w/]+)`, 'g')

function routesNamed(bundle: Rolldown.PluginContext, page: string, menu: MenuPages) {
  const files = new Set([page])
  // The set grows while it is gone through.
  for (const file of files) {
    const { importedIds = [], dynamicallyImportedIds = [] } = bundle.getModuleInfo(file) ?? {}
    // Whatever lies deeper opens pages only in passing: the login when a session ends.
    const own = [...importedIds, ...dynamicallyImportedIds].filter(id => /\/src\/(pages|features|components)\//.test(id) && !routeOf(id))
    for (const id of own) files.add(id)
  }
  const code = [...files].map(file => bundle.getModuleInfo(file)?.code ?? '').join('\n')
  for (const [, item, route] of code.matchAll(menuEntry)) menu.set(item!, route!)
  // Nobody needs to look for an entry on the page: the menu tells where it stands.
  return [...code.replace(menuEntry, '').matchAll(/["'`]\/?(pages\/[\w/]+)/g)].map(([, route]) => route!).filter(route => route in pageTable)
}
