import {
  computed, inject, markRaw, onMounted, onScopeDispose, provide, shallowReactive, shallowRef,
  type Component, type ComponentPublicInstance, type InjectionKey, type Ref,
} from 'vue'
import { readAddress, readRecord, writeAddress, type PageAddress } from './address'
import { onAppHide, onAppShow } from './appLife'
import { askModal, cancelQuestion, followPages, showOverlay, showToast } from './feedback'
import { log } from './log'
import { keepHistory } from './pageHistory'
import { closePictures, pictureShow } from './pictures'
import { storage } from './storage'
import { matchSystemBars } from './systemBars'

/** What the page table says of a page; whatever is absent takes the window's default. */
export interface PageSettings {
  title?: string
  /** The page draws its bar by itself, or has none. */
  ownBar?: true
  refresh?: true
  darkText?: true
  barColor?: string
  buttons?: { text: string; width?: string }[]
  /** The system's back ends the app here. */
  quit?: true
  /** The page has nothing to show and needs no file. */
  blank?: true
  /** Open to people without a login. */
  public?: true
  /** Open to people who have logged in, but are yet to be admitted. */
  forNewcomers?: true
}

export interface WindowDefaults {
  title: string
  barColor: string
  textColor: string
}

/** The app's routes, each with what its page must be told. The page table fills it in. */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Routes {}
type Route = keyof Routes

/** What a page is told stands behind its route; a page that needs nothing can be opened without. */
type Told<R extends Route> = Record<never, never> extends Routes[R] ? [params?: Routes[R]] : [params: Routes[R]]

interface Hooks {
  /** Told whether something has been saved since. */
  show: (isOutdated?: boolean) => unknown
  refresh: () => unknown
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
  /** How often it has begun anew. */
  turn: Ref<number>
  /** What scrolls, once the page stands. */
  body: HTMLElement | null
  /** What it shows is not loaded yet, or a page above has saved something since. */
  onShowRefresh: boolean
}

interface LoadedPage {
  settings: PageSettings
  /** A blank page has none. */
  component?: Component
}

interface PageStackOptions {
  defaults: WindowDefaults
  /** Nothing where this version of the app has no such page. */
  load: (route: string) => Promise<LoadedPage | undefined>
  /** Where "back" leads from a page that was opened alone, by a link, and whoever may not see a page. */
  entry: string
  maySee?: (settings: PageSettings) => boolean
  leaveApp: () => void
}

const DARK_TEXT = '#000000'

let options: PageStackOptions
const maySee = ({ settings }: Page) => options.maySee?.(settings) ?? true
let nextKey = 1

export const pageStack = shallowRef<readonly Page[]>([])
export const topPage = computed(() => pageStack.value.at(-1))

const history = keepHistory({
  back(steps) {
    if (steps > 1 || !backIsTaken()) void goBack(steps)
    else history.follow(pageStack.value)
  },
  forward: address => void openAddress(writeAddress(address)),
})

const LEFT_PAGES = 'leftPages'

/** The phone's camera may need so much memory that the system ends the app. Its pages are open again when it comes back. */
export function keepPagesDuring<T>(visit: Promise<T>) {
  storage.set(LEFT_PAGES, pageStack.value.map(({ route, params }) => ({ route, params })))
  return visit.finally(() => storage.remove(LEFT_PAGES))
}

/** Shows the pages that a reload found open, else the one that the address bar or the page table names. */
export async function startPageStack(given: PageStackOptions) {
  options = given
  const left = storage.get<PageAddress[]>(LEFT_PAGES)
  storage.remove(LEFT_PAGES)
  const open = await Promise.all((left ?? history.openAtStart()).map(address => loadPage(address)))
  const pages = open.filter(page => page !== undefined).filter(maySee)
  setStack(pages.length ? pages : [(await loadPage({ route: options.entry, params: {} }))!])
  if (left) void askModal({ text: '手机内存不足，刚才拍摄的没有传回。请重试，或先用手机相机拍好，再从相册选择。', cancelText: null })
  matchSystemBars(() => !pictureShow.value && topPage.value?.bar.textColor === DARK_TEXT)
  onAppHide(() => { if (topPage.value) void callHooks(topPage.value, 'hide') })
  onAppShow(() => { if (topPage.value) void showPage(topPage.value) })
}

const NEAR_BOTTOM_PX = 50

export function isAtBottom({ body }: Page) {
  return body !== null && body.scrollTop + body.clientHeight >= body.scrollHeight - NEAR_BOTTOM_PX
}

/** The frame reports the page's own component, for whoever stands on top of it. */
export const keepView = (page: Page, view: unknown) => { page.view = view as ComponentPublicInstance | null }
export const keepBody = (page: Page, body: unknown) => { page.body = body as HTMLElement | null }

/** Shorter waits for a page's file would only flicker. */
const UNSEEN_MS = 100

/** The file behind a page. Where it doesn't come, the user may try again; at the start there is nothing else to do. */
async function loadFile(route: string, isWanted: () => boolean): Promise<LoadedPage | undefined> {
  let done = () => {}
  const timer = setTimeout(() => { done = showOverlay() }, UNSEEN_MS)
  try {
    return await options.load(route)
  } catch (error) {
    if (!isWanted()) throw error
    log.warn('页面加载失败', route, error)
  } finally {
    clearTimeout(timer)
    done()
  }
  const isStart = !topPage.value || topPage.value.route === options.entry
  const triesAgain = await askModal({
    text: '页面加载失败，请检查网络后重试', confirmText: '重新加载', cancelText: isStart ? null : '取消',
  })
  if (!triesAgain && !isStart) throw new Error(`页面未加载：${route}`)
  return loadFile(route, isWanted)
}

/** Nothing comes of a route that leads to no page. */
async function loadPage({ route, params }: PageAddress, isWanted = () => true): Promise<Page | undefined> {
  const loaded = await loadFile(route, isWanted)
  if (!loaded) return
  const { settings, component = { render: () => null } } = loaded
  const { defaults } = options
  return {
    key: nextKey++,
    route,
    params,
    settings,
    component: markRaw(component),
    bar: shallowReactive({
      title: settings.title ?? defaults.title,
      color: settings.barColor ?? defaults.barColor,
      textColor: settings.darkText ? DARK_TEXT : defaults.textColor,
    }),
    hooks: { show: [], refresh: [], hide: [], pullDown: [], reachBottom: [], barButton: [], backKey: [] },
    view: null,
    turn: shallowRef(0),
    body: null,
    onShowRefresh: true,
  }
}

function setStack(pages: readonly Page[]) {
  const before = topPage.value
  pageStack.value = pages
  history.follow(pages)
  followPages(pages)
  const now = topPage.value
  if (before === now) return
  // What it keeps has to hold the word, too, that the keyboard goes on with.
  ;(document.activeElement as HTMLElement | null)?.blur()
  if (before) void callHooks(before, 'hide')
  // A new page is shown once it stands, which its frame knows.
  if (now?.view) void showPage(now)
}

/** One failing hook must not keep the others from running. */
async function runHooks({ route }: Page, hooks: (() => unknown)[]) {
  for (const outcome of await Promise.allSettled(hooks.map(async hook => hook()))) {
    if (outcome.status === 'rejected') log.warn('页面事件失败', route, outcome.reason)
  }
}

export const callHooks = (page: Page, name: Exclude<keyof Hooks, 'show' | 'barButton' | 'backKey'>) => runHooks(page, page.hooks[name])

export async function showPage(page: Page) {
  const isOutdated = page.onShowRefresh
  await Promise.all([runHooks(page, page.hooks.show.map(hook => () => hook(isOutdated))), isOutdated && refresh(page)])
}

function refresh(page: Page) {
  page.onShowRefresh = false
  return callHooks(page, 'refresh')
}

/** What these pages show may no longer hold: they are shown anew, now or when they come to the front. */
function outdate(pages: readonly Page[]) {
  for (const page of pages) page.onShowRefresh = true
  if (pages.includes(topPage.value!)) void showPage(topPage.value!)
}

/** Counts what the user asked for: a page that comes after the next wish is no longer wanted. */
let wishes = 0

async function open(
  text: string, params: object | undefined, place: (page: Page) => readonly Page[], isWanted?: () => boolean,
): Promise<void> {
  const address = readAddress(text, params, topPage.value?.route)
  const page = await loadPage(address, isWanted)
  if (!page) {
    showToast('当前版本打不开此页面，请更新后重试')
    throw new Error(`没有这个页面：${address.route}`)
  }
  if (isWanted && !isWanted()) return
  if (!maySee(page)) return restart(`/${options.entry}`)
  closePictures()
  setStack(place(page))
}

/**
 * Opens the page that a text from outside names: a menu, a message, a code, a push. Fails, and leaves everything as it
 * is, when there is no such page.
 */
export function openAddress(text: string, params?: object) {
  const wish = ++wishes
  return open(text, params, page => [...pageStack.value, page], () => wish === wishes)
}

/** Opens a page on top of the current one. */
export const openPage = <R extends Route>(route: `/${R}`, ...[params]: Told<R>) => openAddress(route, params)

/** The page on top gives its place to the one that a text from outside names, also when another lies over it by then. */
export function replaceByAddress(text: string, params?: object) {
  const opener = topPage.value
  return open(text, params, page => pageStack.value.map(other => (other === opener ? page : other)))
}

export const replacePage = <R extends Route>(route: `/${R}`, ...[params]: Told<R>) => replaceByAddress(route, params)

const restart = (text: string, params?: object) => open(text, params, page => {
  wishes++
  return [page]
})

/** Closes every page and starts again with this one. */
export const restartAt = <R extends Route>(route: `/${R}`, ...[params]: Told<R>) => restart(route, params)

/** The first page stays, however many steps are asked for. */
export const goBack = (steps = 1) =>
  closePages(pageStack.value.slice(-Math.min(steps, pageStack.value.length - 1 || 1)))

async function closePages(closed: readonly Page[]) {
  if (closed.includes(topPage.value!)) wishes++
  const rest = pageStack.value.filter(page => !closed.includes(page))
  if (rest.length) setStack(rest)
  // Back from a page that was opened alone leads to the start.
  else if (topPage.value?.route !== options.entry) await restart(`/${options.entry}`)
}

/** Whatever is open, or a page with something to lose, may deal with the back action; the newest is asked first. */
const backIsTaken = () =>
  cancelQuestion() || closePictures() || [...topPage.value?.hooks.backKey ?? []].reverse().some(hook => hook())

/** The arrow in the bar of a page. */
export function tapBack() {
  if (!backIsTaken()) void goBack()
}

/** The phone's back key. */
export function pressBack() {
  if (backIsTaken()) return
  if (topPage.value?.settings.quit || pageStack.value.length === 1) options.leaveApp()
  else void goBack()
}

/** The page on top now, for work that goes on while others may open over it. */
export function thisPage() {
  const page = topPage.value
  const below = pageStack.value.slice(0, -1)
  return {
    /** For what is kept about the page. */
    key: page,
    address: page && writeAddress(page),
    isOnTop: () => topPage.value === page,
    isOpen: () => pageStack.value.includes(page!),
    /** The pages below load again, now or when they are shown. */
    hasSaved: () => outdate(below),
    /** So does this one, unless it has been closed. */
    isOutdated: () => outdate(pageStack.value.filter(open => open === page)),
    /** Closes it, wherever it stands by now, and as many of those below it as `pages` counts more. */
    async leave(pages = 1) {
      const end = pageStack.value.indexOf(page!) + 1
      if (end) await closePages(pageStack.value.slice(Math.max(end - pages, Math.min(1, end - 1)), end))
    },
    /** Goes on to another page, and closes this one, should it still be open. */
    goOn: <R extends Route>(route: `/${R}`, ...[params]: Told<R>) =>
      open(route, params, next => [...pageStack.value.filter(other => other !== page), next]),
  }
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

type ParamsOf<P> = P extends Route ? Routes[P] : P

/** The page that a component stands in, by its route: what it was told, as texts, and its bar. */
export function usePage<P extends Route | object = Record<string, string>>() {
  const page = currentPage()
  return {
    /** For what is kept about the page. */
    key: page,
    route: page.route,
    params: page.params as { readonly [name in keyof ParamsOf<P>]?: string },
    /** A record or list among the parameters; nothing when the text can't be read. */
    record: <N extends keyof ParamsOf<P> & string>(name: N) => readRecord<NonNullable<ParamsOf<P>[N]>>(page.params[name]),
    /** What a reload finds in its place, for choices that no form below has yet. */
    keepRecord<N extends keyof ParamsOf<P> & string>(name: N, value: NonNullable<ParamsOf<P>[N]>) {
      page.params[name] = JSON.stringify(value)
      history.follow(pageStack.value)
    },
    /** What the page table calls the page. */
    tableTitle: page.settings.title,
    isOnTop: () => topPage.value === page,
    isAtBottom: () => isAtBottom(page),
    /** Draws it as if it had just been opened. */
    beginAnew: () => { page.turn.value++ },
    setTitle: (title: string) => { page.bar.title = title },
    setBarColors: (textColor: string, color: string) => { Object.assign(page.bar, { textColor, color }) },
  }
}

function useHook<N extends keyof Hooks>(name: N, hook: Hooks[N]) {
  const hooks = currentPage().hooks[name] as Hooks[N][]
  hooks.push(hook)
  onScopeDispose(() => hooks.splice(hooks.indexOf(hook), 1))
}

/** What a page begins to show only later, such as the list of another tab, has missed the page's own first time. */
function useComing(name: 'show' | 'refresh', hook: () => unknown, hasCome: (page: Page) => boolean) {
  const page = currentPage()
  useHook(name, hook)
  if (hasCome(page)) onMounted(() => runHooks(page, [hook]))
}

/** Each time the page comes to the front: the first time, from a page above, and from the background. */
export const onShow = (hook: Hooks['show']) => useComing('show', hook, page => page.view !== null && topPage.value === page)
/** The first time, and when a page above has saved something since. */
export const onShowRefresh = (hook: Hooks['refresh']) => useComing('refresh', hook, page => !page.onShowRefresh)
export const onHide = (hook: Hooks['hide']) => useHook('hide', hook)
/** Only pages whose table entry allows it are pulled down; the indicator closes when the hook has settled. */
export const onPullDown = (hook: Hooks['pullDown']) => useHook('pullDown', hook)
export const onReachBottom = (hook: Hooks['reachBottom']) => useHook('reachBottom', hook)
export const onBarButton = (hook: Hooks['barButton']) => useHook('barButton', hook)
export const onBackKey = (hook: Hooks['backKey']) => useHook('backKey', hook)
