import { onBeforeUnmount, onMounted, onUpdated, shallowRef, watch, type ShallowRef } from 'vue'
import { scrollingParent } from '@/kit/scrollingParent'

/**
 * The height that a page has left for a control, below what stands above it and without the room of what follows,
 * such as a `Button`. A page's content has no height of its own that the control could fill.
 * `least` is the part of the page that it takes in any case: at the end of a long page hardly anything may be left.
 */
export function useRestOfPage(control: Readonly<ShallowRef<HTMLElement | null>>, least = 0.5) {
  const rest = shallowRef('')
  let page: Element

  function measure() {
    const element = control.value!
    // Hidden controls have no place.
    if (!element.offsetParent) return
    let height = page.getBoundingClientRect().top + page.clientHeight - page.scrollTop - element.getBoundingClientRect().top
    for (let next = element.nextElementSibling; next; next = next.nextElementSibling) {
      height -= (next as HTMLElement).offsetHeight
    }
    rest.value = `${Math.floor(Math.max(height, page.clientHeight * least))}px`
  }

  const resized = new ResizeObserver(measure)

  onMounted(() => {
    const { parentElement } = control.value!
    page = scrollingParent(parentElement!)
    for (const element of [page, ...parentElement!.children]) {
      if (element !== control.value) resized.observe(element)
    }
    measure()
  })
  onUpdated(measure)
  // What leaves less of the page, such as the keyboard, mustn't hide where somebody types, or what they have chosen in a tree.
  watch(rest, () => {
    const focused = control.value?.querySelector(':focus')
    const chosen = focused?.querySelector('[aria-selected="true"]') ?? focused
    chosen?.scrollIntoView({ block: 'nearest' })
  }, { flush: 'post' })
  onBeforeUnmount(() => resized.disconnect())

  return rest
}
