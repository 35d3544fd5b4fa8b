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

/** For dialogs that open by themselves: they wait for whoever writes or chooses something on the page. */
export function usePatience() {
  const page = usePageElement()
  const isBusy = () => page.value!.querySelector('input:focus:not([readonly]), textarea:focus')
    || [...page.value!.querySelectorAll('[role=dialog]')].some(dialog => dialog.getClientRects().length)
  return async () => {
    // A dialog may just be about to open.
    do await wait(500)
    while (isBusy())
  }
}
