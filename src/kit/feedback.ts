import { reactive } from 'vue'

export interface ToastOptions {
  icon?: 'none' | 'success' | 'error'
  duration?: number
  /** Blocks the page while the toast shows. */
  mask?: boolean
  position?: 'middle' | 'bottom'
}

export interface ModalOptions {
  title?: string
  text?: string
  confirmText?: string
  /** `null` leaves a single button. */
  cancelText?: string | null
  confirmColor?: string
  /** It belongs to the app, not to the page it came up over. */
  outlivesPages?: boolean
  /** The modal stays open, its button busy, until this settles; false or a failure keeps it open. */
  beforeConfirm?: () => Promise<boolean | void>
}

interface Toast extends Required<ToastOptions> {
  key: number
  text: string
}

interface Modal extends ModalOptions {
  key: number
  answer: (confirmed: boolean) => void
}

interface SheetOptions {
  /** The entries are drawn as a warning. */
  danger?: boolean
}

interface Sheet extends SheetOptions {
  labels: string[]
  answer: (index: number | null) => void
}

/** What the feedback layer above all pages shows. */
export const feedback = reactive({
  overlay: null as string | null,
  toasts: [] as Toast[],
  modals: [] as Modal[],
  sheet: null as Sheet | null,
})

let nextKey = 1

/** The works that the overlay stands for. */
const covered = new Set<symbol>()

/** The answer ends this one work: the overlay goes with the last, and never the one that came after it. */
export function showOverlay(text = '加载中...') {
  const work = Symbol()
  covered.add(work)
  feedback.overlay = text
  return () => {
    if (covered.delete(work) && !covered.size) hideOverlay()
  }
}

/** Whatever it stands for. */
export function hideOverlay() {
  covered.clear()
  feedback.overlay = null
}

/** Toasts that come together stand together, so that none hides another's reason. */
export function showToast(text: string, { icon = 'none', duration = 1500, mask = false, position = 'middle' }: ToastOptions = {}) {
  const key = nextKey++
  feedback.toasts = [...feedback.toasts.filter(toast => toast.text !== text), { key, text, icon, duration, mask, position }]
  setTimeout(() => {
    feedback.toasts = feedback.toasts.filter(toast => toast.key !== key)
  }, duration)
}

/** True when confirmed, false when cancelled. */
export function askModal(options: ModalOptions): Promise<boolean> {
  return new Promise(resolve => {
    const key = nextKey++
    feedback.modals.push({
      ...options,
      key,
      answer(confirmed) {
        feedback.modals = feedback.modals.filter(modal => modal.key !== key)
        resolve(confirmed)
      },
    })
  })
}

/** The index of the chosen entry. Leaving the sheet without a choice is a failure. */
export function chooseAction(labels: string[], options: SheetOptions = {}): Promise<number> {
  return new Promise((resolve, reject) => {
    feedback.sheet = {
      ...options,
      labels,
      answer(index) {
        feedback.sheet = null
        if (index === null) reject(new Error('showActionSheet:fail cancel'))
        else resolve(index)
      },
    }
  })
}

/** A page that is closed takes its questions with it. */
export function dropQuestions() {
  feedback.sheet?.answer(null)
  for (const modal of feedback.modals) {
    if (!modal.outlivesPages) modal.answer(false)
  }
}

/** The back action cancels an open question first; true when there was one. */
export function cancelQuestion() {
  const modal = feedback.modals.at(-1)
  if (feedback.sheet) feedback.sheet.answer(null)
  else if (modal) modal.answer(false)
  else return false
  return true
}
