import { computed, reactive } from 'vue'

export interface ToastOptions {
  icon?: 'none' | 'success' | 'error'
  duration?: number
  /** Blocks the page while the toast shows, and no page that comes after it. */
  mask?: boolean
  position?: 'middle' | 'bottom'
}

export interface ModalOptions {
  title?: string
  text?: string
  /** Says that something is done, with a tick. */
  done?: boolean
  confirmText?: string
  /** `null` leaves a single button. */
  cancelText?: string | null
  /** It can't be taken back: the button that confirms is red. The question names what goes. */
  isGrave?: boolean
  /** It belongs to the app, not to the page it came up over. */
  outlivesPages?: boolean
}

/** What a page shows over itself: it is seen only while that page is on top, and goes with it. */
interface OfPage {
  key: number
  /** Nothing for what belongs to the app. */
  page?: number
}

/** It stands its time wherever the user goes; only its mask is the page's. */
interface Toast extends Required<ToastOptions>, OfPage {
  text: string
}

interface Modal extends ModalOptions, OfPage {
  answer: (confirmed: boolean) => void
}

interface SheetOptions {
  /** Names what the entries are about. */
  title?: string
  /** They can't be taken back, and no further question comes: they are red, and take no tap before they can be read. */
  isGrave?: boolean
}

interface Entry {
  name: string
  /** A line of explanation below it. */
  note?: string
  /** It alone is drawn as a warning. */
  danger?: boolean
  disabled?: boolean
}

interface Sheet extends SheetOptions, OfPage {
  entries: (string | Entry)[]
  answer: (index: number | null) => void
}

interface Wait extends OfPage {
  text: () => string
}

const all = reactive({
  /** The key of the page on top. */
  page: undefined as number | undefined,
  toasts: [] as Toast[],
  modals: [] as Modal[],
  sheets: [] as Sheet[],
  waits: [] as Wait[],
})

const onTop = <T extends OfPage>(list: T[]) => list.filter(({ page }) => page === undefined || page === all.page)

/** What the feedback layer above all pages shows. */
export const feedback = {
  toasts: computed(() => all.toasts),
  isMasked: computed(() => onTop(all.toasts).some(({ mask }) => mask)),
  modals: computed(() => onTop(all.modals)),
  sheet: computed(() => onTop(all.sheets).at(-1)),
  /** The text of the loading overlay. It makes way for a question that came up later, or nobody could answer that. */
  overlay: computed(() => {
    const wait = onTop(all.waits).at(-1)
    const questions = [...onTop(all.modals), ...onTop(all.sheets)]
    return wait && questions.every(({ key }) => key < wait.key) ? wait.text() : undefined
  }),
}

let nextKey = 1

/** What is waited for; a function where it changes meanwhile. */
export type OverlayText = string | (() => string)

/** Covers the page on top until the work is done that the answer ends: this one, and no other. */
export function showOverlay(text: OverlayText = '加载中...') {
  const key = nextKey++
  all.waits.push({ key, page: all.page, text: typeof text === 'function' ? text : () => text })
  return () => { all.waits = all.waits.filter(wait => wait.key !== key) }
}

/** Toasts that come together stand together, so that none hides another's reason. */
export function showToast(text: string, { icon = 'none', duration = 1500, mask = false, position = 'middle' }: ToastOptions = {}) {
  const key = nextKey++
  all.toasts = [...all.toasts.filter(toast => toast.text !== text), { key, page: all.page, text, icon, duration, mask, position }]
  setTimeout(() => {
    all.toasts = all.toasts.filter(toast => toast.key !== key)
  }, duration)
}

/** True when confirmed, false when cancelled. */
export function askModal(options: ModalOptions): Promise<boolean> {
  return new Promise(resolve => {
    const key = nextKey++
    all.modals.push({
      ...options,
      key,
      page: options.outlivesPages ? undefined : all.page,
      answer(confirmed) {
        all.modals = all.modals.filter(modal => modal.key !== key)
        resolve(confirmed)
      },
    })
  })
}

/** Says that something is done, until the user closes it. */
export const tellDone = (title = '完成', closeText = '关闭') =>
  askModal({ done: true, title, confirmText: closeText, cancelText: null })

/** The index of the chosen entry. Leaving the sheet without a choice is a failure. */
export function chooseAction(entries: Sheet['entries'], options: SheetOptions = {}): Promise<number> {
  return new Promise((resolve, reject) => {
    const key = nextKey++
    all.sheets.push({
      ...options,
      key,
      page: all.page,
      entries,
      answer(index) {
        all.sheets = all.sheets.filter(sheet => sheet.key !== key)
        if (index === null) reject(new Error('showActionSheet:fail cancel'))
        else resolve(index)
      },
    })
  })
}

/** Pages that are closed take their questions with them; those below the top page keep theirs until they show again. */
export function followPages(open: readonly { key: number }[]) {
  all.page = open.at(-1)?.key
  const isClosed = ({ page }: OfPage) => page !== undefined && !open.some(({ key }) => key === page)
  for (const sheet of all.sheets.filter(isClosed)) sheet.answer(null)
  for (const modal of all.modals.filter(isClosed)) modal.answer(false)
}

/** The back action cancels an open question first; true when there was one. */
export function cancelQuestion() {
  const sheet = feedback.sheet.value
  const modal = feedback.modals.value.at(-1)
  if (sheet) sheet.answer(null)
  else if (!modal) return false
  else modal.answer(false)
  return true
}
