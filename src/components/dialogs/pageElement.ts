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

/** For what changes the page by itself: it waits until no dialog stands over it, which is about what is shown there. */
export function useClearView() {
  const component = getCurrentInstance()!.proxy!
  const page = usePageElement()
  return async () => {
    while (openDialogs(page.value!).some(dialog => !dialog.contains(component.$el as Node))) await wait(300)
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
