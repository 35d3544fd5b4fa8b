import { getCurrentInstance, onMounted, shallowRef } from 'vue'

/** The page around a component. Popups move there, away from whatever would clip them, shift them or take their taps. */
export function usePageElement() {
  const page = shallowRef<Element | null>(null)
  const component = getCurrentInstance()!.proxy!
  onMounted(() => {
    page.value = (component.$el as Node).parentElement!.closest('.page')
  })
  return page
}
