import { computed, nextTick, onBeforeUnmount, onMounted, onUpdated, shallowRef, watch, type ShallowRef } from 'vue'
import { rowsInSight, type Sight } from './rowsInSight'
import { scrollingParent } from '@/kit/scrollingParent'

/** With less than this left, the next rows are drawn, many at once: one by one they hold up a quick scroll. */
const SPARE_PX = 200
/** Until a page has slid in. */
const SETTLED_MS = 300

interface Drawing {
  /** How much is drawn beyond the edges, in px. */
  margin?: number
  /** Together with the rows in sight, which else are painted first. */
  isAtOnce?: boolean
  /** The known heights of the rows, gaps included. */
  heights?: number[]
}

/**
 * Those of many rows that have to be drawn. `list` holds nothing but them, one element each; around it the page leaves
 * the room that `sight` counts for the others. So much is drawn beyond the edges that a quick flick doesn't outrun it.
 */
export function useRowsInSight<Row>(
  list: Readonly<ShallowRef<HTMLElement | null>>, rows: () => readonly Row[],
  { margin = 800, isAtOnce = false, heights = [] }: Drawing = {},
) {
  const sight = shallowRef<Sight>({ first: 0, end: 0, before: 0, after: 0 })
  const measured = shallowRef(0)
  function isTypedIn() {
    const field = list.value?.ownerDocument.activeElement
    return field?.matches('input') && list.value!.contains(field)
  }
  const drawn = computed(() => {
    const { first, end } = sight.value
    const added = rows().length - measured.value
    // What comes in above pushes no field out of the page in which somebody is typing.
    return rows().slice(first, added > 0 && isTypedIn() ? end + added : end)
  })
  let scroller: Element
  /** Beyond the edges. */
  let reach = margin
  let settling: ReturnType<typeof setTimeout> | undefined
  /** Below a row. One that is drawn alone doesn't show it: measured without, it would call for the next one over and over. */
  let room = 0

  /** New rows count like those before in their place, or a list that is loaded again would jump. */
  function measure() {
    const places = Array.from(list.value!.children, element => element.getBoundingClientRect())
    places.forEach(({ height, bottom }, index) => {
      if (index + 1 < places.length) room = places[index + 1]!.top - bottom
      const row = sight.value.first + index
      // A row that was a hair higher each time would have the rows drawn over and over.
      if (!(Math.abs(height + room - heights[row]!) < 1)) heights[row] = height + room
    })
  }

  function look() {
    // Hidden rows have no height, and while two fingers zoom a table, its rows look higher or lower than they are.
    const [shown] = list.value!.getClientRects()
    if (!shown || Math.abs(shown.width - list.value!.offsetWidth) >= 1) return
    measure()
    const next = rowsWithin(reach)
    const now = sight.value
    measured.value = rows().length
    if ((Object.keys(next) as (keyof Sight)[]).some(key => next[key] !== now[key])) sight.value = next
  }

  function widen() {
    reach = margin
    look()
  }

  // What comes first must be quick: an opened page, an answer, another tab.
  watch(() => !isAtOnce && rows().length > 0, isNew => {
    if (!isNew) return
    // A sheet as high as its content has no height before its first row.
    reach = 1
    clearTimeout(settling)
    settling = setTimeout(widen, SETTLED_MS)
  }, { immediate: true })

  const startOfList = () => list.value!.getBoundingClientRect().top - sight.value.before - scroller.getBoundingClientRect().top

  function rowsWithin(room: number) {
    const start = startOfList()
    return rowsInSight(heights, rows().length, -start - room, scroller.clientHeight - start + room)
  }

  function follow() {
    const { first, end } = rowsWithin(SPARE_PX)
    if (first < sight.value.first || end > sight.value.end) widen()
  }

  /** Nobody taps on another row because new ones have come in above; whoever is at the beginning sees those. */
  async function stay(now: readonly Row[], before: readonly Row[]) {
    if (!list.value?.getClientRects().length || startOfList() >= 0) return
    const edge = scroller.getBoundingClientRect().top
    const place = [...list.value.children].findIndex(element => element.getBoundingClientRect().bottom > edge)
    const index = sight.value.first + place
    const next = now.indexOf(before[index]!)
    if (place < 0 || next < 0 || next === index) return
    const { top } = list.value.children[place]!.getBoundingClientRect()
    await nextTick()
    const moved = list.value?.children[next - sight.value.first]
    if (moved) scroller.scrollTop += moved.getBoundingClientRect().top - top
  }
  watch(rows, stay)

  const resized = new ResizeObserver(look)

  onMounted(() => {
    scroller = scrollingParent(list.value!)
    scroller.addEventListener('scroll', follow, { passive: true })
    // What stands above may fold, and bring rows into sight that way.
    for (const element of [scroller, ...scroller.children]) resized.observe(element)
    look()
  })
  onUpdated(look)
  onBeforeUnmount(() => {
    clearTimeout(settling)
    scroller.removeEventListener('scroll', follow)
    resized.disconnect()
  })

  /** Brings a row into the middle of the screen. */
  async function toRow(index: number) {
    scroller.scrollTop += startOfList() + rowsInSight(heights, index, Infinity, Infinity).before
    look()
    await nextTick()
    list.value?.children[index - sight.value.first]?.scrollIntoView({ block: 'center' })
  }

  return { sight, drawn, toRow, toTop: () => { scroller.scrollTop = 0 } }
}
