import { nextTick, onScopeDispose, ref, shallowRef, watch } from 'vue'
import { idOf } from '@/common/answers'
import { busy } from '@/common/busy'
import { glance, quietly } from '@/common/request'
import { shared } from '@/common/timing'
import { askModal, showToast } from '@/kit/feedback'
import { onHide, onShow } from '@/kit/pages'
import { changesIn, type Shown } from './changes'
import { isNew, type Tickable } from './ticks'

/** Loads again what a page shows; answers whether it came. */
export type Load = (how: { isSilent: true }) => Promise<boolean> | undefined

interface ToDecide<Row> {
  /** What the page shows of those that wait. */
  waiting: () => readonly Row[]
  /** What an approver is told of one. */
  factsOf: (row: Row) => Shown
  /** Names one of several. */
  titleOf?: (row: Row) => string
  load: Load
  /** Shows what has become of the one that somebody else was quicker to decide. */
  openGone?: (row: Row) => unknown
}

/**
 * While somebody writes or signs, what they decide about is read again, so that nobody waits for it in the end: ever more
 * seldom, since the phone may be laid aside, and it may be a list of hundreds on a line that must carry the decision, too.
 */
const SHORTEST_PAUSE = 4000
const LONGEST_PAUSE = 30_000

export const tellChanges = (lines: readonly string[]) =>
  askModal({ title: '内容已被修改，请重新确认', text: lines.join('\n'), confirmText: '知道了', cancelText: null })

const keyOf = (row: Tickable) => [row.table, isNew(row), idOf(row)].join()

/**
 * The dialog about requests that wait on a page. Nobody decides about what they haven't seen: when one of them is changed
 * meanwhile, the dialog closes with all that was written and signed, and says what holds now. One that somebody else has
 * decided leaves it, and with the last one it closes.
 */
export function useChosen<Row extends Tickable>({ waiting, factsOf, titleOf, load, openGone }: ToDecide<Row>) {
  /** As they were shown when the dialog opened. */
  const chosen = shallowRef<readonly Row[]>([])
  const isOpen = ref(false)
  let isSent = false
  let readAt = 0
  /** How long what was read counts as new: the longer it took to come, the longer. */
  let holds = SHORTEST_PAUSE

  const read = shared(async () => {
    const began = Date.now()
    if (!await quietly(() => load({ isSilent: true }))) return
    readAt = began
    holds = Math.min(Math.max(SHORTEST_PAUSE, 5 * (Date.now() - began)), LONGEST_PAUSE)
  })

  let timer: ReturnType<typeof setTimeout> | undefined
  const rest = () => clearTimeout(timer)
  function readOn(pause = SHORTEST_PAUSE) {
    rest()
    if (!isOpen.value) return
    if (!isSent) void read()
    timer = setTimeout(readOn, Math.max(pause, holds), pause * 1.5)
  }
  onHide(rest)
  onShow(() => readOn())
  onScopeDispose(rest)

  watch(isOpen, () => {
    isSent = false
    readAt = 0
    readOn()
  })

  watch(waiting, rows => {
    if (!isOpen.value) return
    const now = new Map(rows.map(row => [keyOf(row), row]))
    const pairs = chosen.value.flatMap(shown => {
      const row = now.get(keyOf(shown))
      return row ? [{ row, changes: changesIn(factsOf(shown), factsOf(row)) }] : []
    })
    const changed = pairs.filter(({ changes }) => changes.length)
    isOpen.value = pairs.length > 0 && !changed.length
    // What closes keeps its looks until it is gone.
    if (isOpen.value) chosen.value = pairs.map(({ row }) => row)
    else if (changed.length) {
      void tellChanges(changed.flatMap(({ row, changes }) => [...titleOf ? [titleOf(row)] : [], ...changes]))
    } else if (!isSent) {
      showToast('已被处理或撤销')
      if (chosen.value.length === 1) void openGone?.(chosen.value[0]!)
    }
  })

  return {
    chosen,
    isOpen,

    /**
     * Before a decision is sent: whether the dialog is still about what it showed. Else the user has been told by now.
     * Where that doesn't come soon, the server has the last word.
     */
    async isSeen() {
      isSent = false
      if (Date.now() - readAt > holds) await busy(glance(read))
      await nextTick()
      isSent = isOpen.value
      return isSent
    },
  }
}

/** The dialog on a record's own page, about that one alone. */
export function useDeciding({ mayDecide, facts, load }: { mayDecide: () => unknown; facts: () => Shown; load: Load }) {
  const isAgreed = ref(true)
  const { chosen, isOpen: isDeciding, isSeen } = useChosen<Tickable & { facts: Shown }>({
    waiting: () => (mayDecide() ? [{ facts: facts() }] : []),
    factsOf: row => row.facts,
    load,
  })

  return {
    isAgreed,
    isDeciding,
    isSeen,
    begin(agrees = true) {
      chosen.value = [{ facts: facts() }]
      isAgreed.value = agrees
      isDeciding.value = true
    },
  }
}
