import { computed, nextTick, ref, shallowRef } from 'vue'
import { hideOverlay } from '@/kit/feedback'
import { onReachBottom, usePage } from '@/kit/pages'
import { latest } from './latest'
import { once } from './timing'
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
  const turns = latest()
  const { isAtBottom } = usePage()
  let pages = 0
  let count = 0

  async function load(pagenum: number, isCurrent: () => boolean) {
    p.l()
    const answer = await ask({ pagenum, pagesize })
    if (!isCurrent()) return
    hideOverlay()
    rows.value = pagenum === 1 ? answer.data : [...rows.value, ...answer.data]
    pages = pagenum
    count = answer.count ?? rows.value.length
    isLoaded.value = true
    await nextTick()
    // Rows that don't fill the screen can't be scrolled for more.
    if (isCurrent() && rows.value.length < count && answer.data.length && isAtBottom()) await load(pages + 1, isCurrent)
  }

  const reload = () => load(1, turns.start())
  const loadMore = once(async () => {
    if (rows.value.length >= count) p.t('没有更多了')
    else await load(pages + 1, turns.current())
  })
  onReachBottom(() => isLoaded.value && loadMore())

  return { rows, isEmpty: computed(() => isLoaded.value && !rows.value.length), reload }
}
