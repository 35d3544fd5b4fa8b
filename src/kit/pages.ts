import {
  computed, inject, markRaw, onScopeDispose, provide, shallowReactive, shallowRef,
  type Component, type ComponentPublicInstance, type InjectionKey,
} from 'vue'
import { readAddress, readRecord, writeAddress, type PageAddress } from './address'
import { cancelQuestion, dropQuestions, hideOverlay, showToast } from './feedback'
import { log } from './log'
import { keepHistory } from './pageHistory'
import { closePictures, pictureShow } from './pictures'
import { matchSystemBars } from './systemBars'

/** What the page table says of a page; whatever is absent takes the window's default. */
export interface PageSettings {
  title?: string
  /** Who draws the bar, when it isn't the page stack: the shared bar, the control kit's, or nobody. */
  bar?: 'navbar' | 'kit' | 'none'
  refresh?: true
  darkText?: true
  barColor?: string
  buttons?: { text: string; width?: string }[]
  /** The system's back ends the app here. */
  quit?: true
  /** The page has nothing to show and needs no file. */
  blank?: true
}

export interface WindowDefaults {
  title: string
  barColor: string
  textColor: string
}

interface Hooks {
  show: () => unknown
  hide: () => unknown
  pullDown: () => unknown
  reachBottom: () => unknown
  barButton: (index: number) => unknown
  /** True when the page has dealt with the back action itself. */
  backKey: () => boolean
}

export interface Page extends PageAddress {
  key: number
  component: Component
  settings: PageSettings
  bar: { title: string; color: string; textColor: string }
  hooks: { [name in keyof Hooks]: Hooks[name][] }
  view: ComponentPublicInstance | null
  /** What scrolls, once the page stands. */
  body: HTMLElement | null
}

type Loader = () => Promise<{ default: Component }>

export interface PageStackOptions {
  table: Record<string, PageSettings>
  defaults: WindowDefaults
  loaders: Record<string, Loader>
  /** Where "back" leads from a page that was opened alone, by a link. */
  entry: string
  exitApp: () => void
}

const DARK_TEXT = '#000000'

let options: PageStackOptions
let nextKey = 1

export const pageStack = shallowRef<readonly Page[]>([])
export const topPage = computed(() => pageStack.value.at(-1))

const history = keepHistory({
  back(steps) {
    if (steps > 1 || !backIsTaken()) void goBack(steps)
    else history.follow(pageStack.value)
  },
  forward: address => void openPage(writeAddress(address)),
})

/** Shows the pages that a reload found open, else the one that the address bar or the page table names. */
export async function startPageStack(given: PageStackOptions) {
  options = given
  const open = history.openAtStart().filter(({ route }) => canOpen(route))
  const pages = await Promise.all((open.length ? open : [{ route: options.entry, params: {} }]).map(loadPage))
  setStack(pages)
  matchSystemBars(() => !pictureShow.value && topPage.value?.bar.textColor === DARK_TEXT)
}

function canOpen(route: string) {
  return Object.hasOwn(options.table, route) && (options.table[route]!.blank || Object.hasOwn(options.loaders, route))
}

const NEAR_BOTTOM_PX = 50

export function isAtBottom({ body }: Page) {
  return body !== null && body.scrollTop + body.clientHeight >= body.scrollHeight - NEAR_BOTTOM_PX
}

/** The frame reports the page's own component, for whoever stands on top of it. */
export const keepView = (page: Page, view: unknown) => { page.view = view as ComponentPublicInstance | null }
export const keepBody = (page: Page, body: unknown) => { page.body = body as HTMLElement | null }

async function loadPage({ route, params }: PageAddress): Promise<Page> {
  const settings = options.table[route]!
  const { defaults } = options
  return {
    key: nextKey++,
    route,
    params,
    settings,
    component: markRaw(settings.blank ? { render: () => null } : (await options.loaders[route]!()).default),
    bar: shallowReactive({
      title: settings.title ?? defaults.title,
      color: settings.barColor ?? defaults.barColor,
      textColor: settings.darkText ? DARK_TEXT : defaults.textColor,
    }),
    hooks: { show: [], hide: [], pullDown: [], reachBottom: [], barButton: [], backKey: [] },
    view: null,
    body: null,
  }
}

function setStack(pages: readonly Page[]) {
  const before = topPage.value
  pageStack.value = pages
  history.follow(pages)
  const now = topPage.value
  if (before === now) return
  // Nobody waits any longer for what the page before was loading.
  hideOverlay()
  if (before) void callHooks(before, 'hide')
  // A new page is shown once it stands, which its frame knows.
  if (now?.view) void callHooks(now, 'show')
}

/** One failing hook must not keep the others from running. */
export async function callHooks(page: Page, name: Exclude<keyof Hooks, 'barButton' | 'backKey'>) {
  for (const outcome of await Promise.allSettled(page.hooks[name].map(async hook => hook()))) {
    if (outcome.status === 'rejected') log.warn('页面事件失败', page.route, outcome.reason)
  }
}

/** Where a page goes. The stack may have changed since its opening began, with `opener` on top. */
type Place = (stack: readonly Page[], page: Page, opener?: Page) => readonly Page[]

/** How often pages were left. */
let departures = 0

const opening = new Map<string, Promise<void>>()

function open(place: Place, text: string, params?: Record<string, unknown>): Promise<void> {
  const opener = topPage.value
  const address = readAddress(text, params, opener?.route)
  // A second tap while the page is still loading must not open it twice; after going back it counts anew.
  const id = `${departures} ${writeAddress(address)}`
  const pending = opening.get(id)
  if (pending) return pending

  const opened = (async () => {
    if (!canOpen(address.route)) throw new Error(`没有这个页面：${address.route}`)
    try {
      const page = await loadPage(address)
      closePictures()
      setStack(place(pageStack.value, page, opener))
    } catch (error) {
      showToast('页面加载失败，请检查网络后重试')
      throw error
    }
  })()
  opening.set(id, opened)
  // Callers who don't care whether the page opened need not catch.
  opened.catch(error => log.warn('页面未打开', id, error)).finally(() => opening.delete(id))
  return opened
}

/** Opens a page on top of the current one. Fails, and leaves everything as it is, when there is no such page. */
export function openPage(address: string, params?: Record<string, unknown>) {
  const before = departures
  // Whoever has gone back meanwhile no longer wants the page.
  return open((stack, page) => (departures === before ? [...stack, page] : stack), address, params)
}

export const replacePage = (address: string, params?: Record<string, unknown>) =>
  open((stack, page, opener) => stack.map(other => (other === opener ? page : other)), address, params)

/** Closes every page and starts again with this one. */
export const restartAt = (address: string, params?: Record<string, unknown>) =>
  open((_, page) => {
    departures++
    dropQuestions()
    return [page]
  }, address, params)

export async function goBack(steps = 1) {
  const stack = pageStack.value
  departures++
  if (stack.length > 1) setStack(stack.slice(0, Math.max(1, stack.length - steps)))
  else if (stack[0]?.route !== options.entry) await restartAt(options.entry)
}

/** Whatever is open, or a page with something to lose, may deal with the back action; the newest is asked first. */
const backIsTaken = () =>
  cancelQuestion() || closePictures() || [...topPage.value?.hooks.backKey ?? []].reverse().some(hook => hook())

/** The phone's back key. */
export function pressBack() {
  if (backIsTaken()) return
  if (topPage.value?.settings.quit || pageStack.value.length === 1) options.exitApp()
  else void goBack()
}

/** Remembers the page that is on top now; the answer tells whether it still is. */
export function isOnTop() {
  const page = topPage.value
  return () => topPage.value === page
}

export const topRoute = () => topPage.value?.route ?? ''

/** The page below the current one, to call what it exposes and to write into it; nothing when the page is alone. */
export function pageBelow<T extends object = Record<string, unknown>>(): T | undefined {
  return (pageStack.value.at(-2)?.view ?? undefined) as T | undefined
}

const pageKey: InjectionKey<Page> = Symbol('page')

export const providePage = (page: Page) => provide(pageKey, page)

function currentPage() {
  const page = inject(pageKey)
  if (!page) throw new Error('只能在页面里使用')
  return page
}

/** The page that a component stands in: its parameters, as texts, and its bar. */
export function usePage<P extends object = Record<string, string>>() {
  const page = currentPage()
  return {
    params: page.params as { readonly [name in keyof P]?: string },
    /** A record or list among the parameters; nothing when the text can't be read. */
    record: <T>(name: keyof P & string) => readRecord<T>(page.params[name]),
    /** What the page table calls the page. */
    tableTitle: page.settings.title,
    isAtBottom: () => isAtBottom(page),
    setTitle: (title: string) => { page.bar.title = title },
    setBarColors: (textColor: string, color: string) => { Object.assign(page.bar, { textColor, color }) },
  }
}

function useHook<N extends keyof Hooks>(name: N, hook: Hooks[N]) {
  const hooks = currentPage().hooks[name] as Hooks[N][]
  hooks.push(hook)
  onScopeDispose(() => hooks.splice(hooks.indexOf(hook), 1))
}

/** Each time the page comes to the front, also the first time. */
export const onShow = (hook: Hooks['show']) => useHook('show', hook)
export const onHide = (hook: Hooks['hide']) => useHook('hide', hook)
/** Only pages whose table entry allows it are pulled down; the indicator closes when the hook has settled. */
export const onPullDown = (hook: Hooks['pullDown']) => useHook('pullDown', hook)
export const onReachBottom = (hook: Hooks['reachBottom']) => useHook('reachBottom', hook)
export const onBarButton = (hook: Hooks['barButton']) => useHook('barButton', hook)
export const onBackKey = (hook: Hooks['backKey']) => useHook('backKey', hook)
