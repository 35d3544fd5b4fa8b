import { computed, nextTick, ref, shallowRef } from 'vue'
import { onReachBottom, usePage } from '@/kit/pages'
import { busy } from './busy'
import { latest } from './latest'
import { p } from './p'

interface PageQuery {
  pagenum: number
  pagesize: number
}

/**
 * A list that the server gives page by page; more comes when the user reaches the bottom. The page number moves only
 * when its rows have come, so a failed page is asked for again.
 */
export function usePagedList<Row>(ask: (query: PageQuery) => Promise<{ data: Row[]; count?: number }>, pagesize = 15) {
  const rows = shallowRef<Row[]>([])
  const isLoaded = ref(false)
  /** Nothing could be loaded at all; calls for a `FailedLoad`. */
  const hasFailed = ref(false)
  const { isAtBottom } = usePage()
  const turns = latest()
  let isLoading = () => false
  let pages = 0
  let count = 0

  async function load(pagenum: number) {
    const isCurrent = isLoading = turns.start()
    hasFailed.value = false
    try {
      const answer = await busy(ask({ pagenum, pagesize }))
      if (!isCurrent()) return
      rows.value = pagenum === 1 ? answer.data : [...rows.value, ...answer.data]
      pages = pagenum
      count = answer.count ?? rows.value.length
      isLoaded.value = true
      await nextTick()
    } catch {
      // The user has been told why.
      if (isCurrent()) hasFailed.value = !isLoaded.value
      return
    } finally {
      if (isCurrent()) isLoading = () => false
    }
    // Rows that don't fill the screen can't be scrolled for more.
    if (isCurrent() && rows.value.length < count && isAtBottom()) await load(pages + 1)
  }

  onReachBottom(() => {
    if (!isLoaded.value || isLoading()) return
    if (rows.value.length >= count) p.t('没有更多了')
    else return load(pages + 1)
  })

  return { rows, isEmpty: computed(() => isLoaded.value && !rows.value.length), hasFailed, reload: () => load(1) }
}
