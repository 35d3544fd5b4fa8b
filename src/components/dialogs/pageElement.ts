import { getCurrentInstance, onMounted, shallowRef } from 'vue'
import { wait } from '@/common/timing'

/** The page around a component. Popups move there, away from whatever would clip them, shift them or take their taps. */
export function usePageElement() {
  const page = shallowRef<Element | null>(null)
  const component = getCurrentInstance()!.proxy!
  onMounted(() => {
    page.value = (component.$el as Node).parentElement!.closest('.page')
  })
  return page
}

const openDialogs = (page: Element) =>
  [...page.querySelectorAll('[role=dialog]')].filter(dialog => dialog.getClientRects().length)

/** What opens later lies above. */
const levelOf = (dialog: Element | null) => (dialog ? Number(getComputedStyle(dialog).zIndex) : 0)

/** For what changes a page or a dialog by itself: it waits while another dialog, about what is shown there, lies above. */
export function useClearView() {
  const component = getCurrentInstance()!.proxy!
  const page = usePageElement()
  return async () => {
    const own = levelOf((component.$el as Element).closest('[role=dialog]'))
    while (openDialogs(page.value!).some(dialog => levelOf(dialog) > own)) await wait(300)
  }
}

/** For dialogs that open by themselves: they wait for whoever writes or chooses something on the page. */
export function usePatience() {
  const page = usePageElement()
  const isBusy = () => page.value!.querySelector('input:focus:not([readonly]), textarea:focus')
    || openDialogs(page.value!).length
  return async () => {
    // A dialog may just be about to open.
    do await wait(500)
    while (isBusy())
  }
}
