import type { Directive } from 'vue'

/** `v-button`: an element that dims while it is pressed. */
export const pressEffect: Directive<HTMLElement> = {
  mounted(element) {
    const dim = (opacity: string) => () => { element.style.opacity = opacity }
    element.addEventListener('touchstart', dim('0.6'), { passive: true })
    element.addEventListener('touchend', dim('1'))
    element.addEventListener('touchcancel', dim('1'))
  },
}
