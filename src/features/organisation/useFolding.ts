import { computed, shallowRef, watch, type Ref } from 'vue'
import type { TreeKey } from '@/components/tree/treeNode'
import { storage } from '@/kit/storage'

const KEY = 'structure_expanded_keys'

/**
 * What of a tree is unfolded: at the first visit all, later what the user has left so. What a search finds is unfolded
 * by itself, and folding there leaves no trace.
 */
export function useFolding(treeKey: Ref<string>, search: Ref<string>) {
  const kept = shallowRef(storage.get<Record<string, TreeKey[]>>(KEY) ?? {})
  const found = shallowRef<TreeKey[]>()
  watch(search, () => { found.value = undefined })

  const keys = computed(() => (search.value ? found.value : kept.value[treeKey.value]))

  function keep(unfolded: TreeKey[]) {
    kept.value = { ...kept.value, [treeKey.value]: unfolded }
    storage.set(KEY, kept.value)
  }
  return {
    expandAll: computed(() => !keys.value),
    expandedKeys: computed(() => keys.value ?? []),
    fold(unfolded: TreeKey[]) {
      if (search.value) found.value = unfolded
      else keep(unfolded)
    },
    /** Lets what comes below a node be seen. */
    unfold(key: TreeKey) {
      const before = kept.value[treeKey.value]
      if (before) keep([...before, key])
    },
  }
}
