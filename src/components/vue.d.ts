import type { Signature } from 'vant'

declare module 'vue' {
  /** What templates give to any control, besides the properties that it names itself. */
  interface ComponentCustomProps {
    role?: string
    tabindex?: number | string
    modelModifiers?: Record<string, true>
  }
  /** The one control that the kit's own types leave out. */
  interface GlobalComponents {
    VanSignature: typeof Signature
  }
}
