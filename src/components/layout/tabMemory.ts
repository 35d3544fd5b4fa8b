import { inject, onBeforeUnmount, provide, type InjectionKey, type Ref } from 'vue'

interface Tabs {
  active: Ref<number>
  /** Of each tab, by name. */
  memories: Record<string, unknown>[]
}

const tabsKey: InjectionKey<Tabs> = Symbol('tabs')

/** Gives the memories, for whoever has a tab begin anew. */
export function provideTabMemory(active: Ref<number>) {
  const memories: Tabs['memories'] = []
  provide(tabsKey, { active, memories })
  return memories
}

/** What stands in a tab goes when another one is shown. This gives it what it remembered then, once it is drawn again. */
export function useTabMemory<T>(name: string, remember: () => T): T | undefined {
  const tabs = inject(tabsKey, undefined)
  if (!tabs) return
  const tab = tabs.active.value
  const memory = tabs.memories[tab] ??= {}
  const last = memory[name] as T | undefined
  // What is drawn anew while its tab is shown is about something else.
  delete memory[name]
  onBeforeUnmount(() => { if (tabs.active.value !== tab) memory[name] = remember() })
  return last
}
