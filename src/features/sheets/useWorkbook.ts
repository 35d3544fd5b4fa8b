import { markRaw, reactive, ref, shallowRef, toRef } from 'vue'
import type { Id } from '@/common/answers'
import { copy } from '@/common/format'
import { isSame } from '@/common/merge'
import { askWhoseHolds } from '@/common/othersChanges'
import { sentFrom } from '@/common/saving'
import { useRecord } from '@/common/useRecord'
import { useDraft } from '@/features/account/useDraft'
import { topRoute } from '@/kit/pages'
import { useSideways } from '@/kit/screen'
import { calculateInspectionCellData, withResults, type SamplingResult } from './calculateInspectionCellData'
import { capacityText, withEntered, withTyped, type Batch } from './capacities'
import type { Cell, CellOption, CellValue, CellValues } from './cell'
import { followChoice, optionsOf, takeSamples, tickRadio } from './cellLinks'
import { timeIn, timesAfter } from './cellTime'
import { mergeSheets } from './mergeSheets'
import {
  isStored, readCapacities, readOptions, readSheet, startsOf, type AcceptanceContext, type Filled, type FormKind, type SheetTab,
} from './workbook'

type BySheet<T> = Record<string, T | undefined>
export type Workbook = ReturnType<typeof useWorkbook>

const nothingFilled = () => ({
  /** What somebody has put in, or follows from it, by sheet. */
  values: {} as BySheet<CellValues>,
  /** What a stored record held when they began with it, and what has been sent since. */
  began: {} as BySheet<CellValues>,
  sent: {} as BySheet<CellValues>,
  /** What waits for a sheet until it is shown. */
  times: {} as BySheet<CellValues>,
  samples: {} as BySheet<SamplingResult[]>,
  batches: [] as Batch[],
  /** Of the special signs that were used. */
  symbols: [] as Id[],
})

/** The sheets of a form, one of which is shown, and what is put into them. */
export function useWorkbook(info: AcceptanceContext, kind: FormKind) {
  const context = { ...info }
  const tabs = shallowRef<SheetTab[]>([])
  const current = ref(0)
  const filled = reactive(nothingFilled())
  const place = [info.project_id, info.acceptance_document_id ?? info.support_name, info.inspection_part_id]
  const record = [info.project_acceptance_data_id, kind.name, info.witness_record_index]
  const isTouched = (key: string) => Object.keys(filled.values[key] ?? {}).length > 0
  const isFilled = () => Object.keys(filled.values).some(isTouched)
  const draft = useDraft(`sheet_form_${[...place, ...record].join('_')}`, filled, {
    makes: isStored(info) ? undefined : kind.makes?.(info), isBegun: isFilled,
  })
  /** What the same form still sends must have arrived before it is read. */
  const sending = isStored(info) ? sentFrom(topRoute()) : undefined

  const photos = () => Object.values(filled.values).flatMap(values => Object.values(values ?? {}))
    .flatMap(value => (typeof value === 'object' ? value.allFile : []))
  // Nobody sends any more what was on its way when the app was closed.
  for (const photo of photos()) if (!photo.id) photo.status = 'fail'

  const turnSideways = useSideways()
  let units: { value: string }[] = []

  async function read(tab?: SheetTab) {
    const sheet = await readSheet(kind, context, tab?.name)
    context.resource_number = sheet.resourceNumber
    if (!tabs.value.length) tabs.value = sheet.tabs
    if (sheet.units.length) units = sheet.units
    const key = tab?.pinyin ?? tabs.value[0]?.pinyin ?? ''
    return {
      ...sheet,
      key,
      units,
      get: ({ position, start }: Cell) => filled.values[key]?.[position] ?? start,
      put(field: string, value: CellValue) { (filled.values[key] ??= {})[field] = value },
    }
  }

  /** The sheets that were read: whoever comes back to one needs no network. */
  const known: BySheet<Awaited<ReturnType<typeof read>>> = {}

  /** Takes a sheet and puts in what has waited for it. */
  async function catchUp(tab?: SheetTab) {
    const next = known[tab?.pinyin ?? ''] ?? await read(tab)
    const { key } = next
    known[key] = next
    // Later it would be news to every cell, and hold up the first letter that somebody types.
    filled.values[key] ??= {}
    // Thousands of cells that never change needn't be watched while somebody types.
    if (isStored(info)) filled.began[key] ??= markRaw(startsOf(next.cells))
    for (const [field, time] of Object.entries(filled.times[key] ?? {})) next.put(field, time)
    takeSamples(next, filled.samples[key] ?? [])
    delete filled.times[key]
    delete filled.samples[key]
    return next
  }

  const { record: sheet, hasFailed, load } = useRecord(async () => {
    await sending
    const next = await catchUp(tabs.value[current.value])
    if (next.isLandscape) await turnSideways()
    return next
  }, { reloads: 'never', query: () => current.value })

  // Cells may still be asked while their sheet goes.
  const valueOf = (cell: Cell) => sheet.value?.get(cell) ?? cell.start

  function followTime(cell: Cell, text: string) {
    const time = timeIn(text, cell.timeUnits)
    if (!time || cell.event !== 'changeInspectionBatch') return
    for (const [key, times] of Object.entries(timesAfter(time, cell))) {
      const target = key === sheet.value!.key ? filled.values : filled.times
      target[key] = { ...target[key], ...times }
    }
  }

  /** When their list was opened. */
  let hadBatches = false
  /** By somebody, and not left since. */
  const changed = new Set<Cell>()
  function put(cell: Cell, value: CellValue) {
    changed.add(cell)
    sheet.value!.put(cell.position, value)
  }

  /** The cells of each sheet as they are to be sent; none of those that nobody has filled in or opened. */
  async function gather() {
    const mine: BySheet<CellValues> = {}
    for (const tab of tabs.value) {
      const { pinyin: key } = tab
      // It may have been filled in before the app was closed, and not shown since.
      const sheet = known[key] || isTouched(key) ? await catchUp(tab) : undefined
      mine[key] = { ...filled.began[key] ?? startsOf(sheet?.cells ?? {}), ...filled.values[key] }
    }
    return isStored(info) ? withOthersChanges(mine) : mine
  }

  /** Whatever becomes of the sending, the form goes on with what others have changed. */
  async function withOthersChanges(mine: BySheet<CellValues>) {
    const opened = tabs.value.filter(({ pinyin }) => known[pinyin])
    const sheets = await Promise.all(opened.map(read))
    const now = Object.fromEntries(sheets.map(({ key, cells }) => [key, startsOf(cells)]))
    const books = { began: filled.began, sent: { ...filled.began, ...filled.sent }, mine, now }
    const { merged, clashes } = mergeSheets(sheets, books)
    const holding = clashes.length && !await askWhoseHolds(clashes) ? mergeSheets(sheets, books, 'now').merged : merged
    for (const { key } of sheets) {
      filled.began[key] = markRaw(now[key]!)
      const brought = Object.entries(holding[key]!).filter(([field, value]) => !isSame(value, mine[key]![field]))
      Object.assign(filled.values[key]!, Object.fromEntries(brought))
    }
    filled.sent = markRaw(copy(holding))
    return holding
  }

  return {
    tabs, current, sheet, hasFailed, load, valueOf, put, photos, batches: toRef(filled, 'batches'),

    type(cell: Cell, text: string) {
      put(cell, text)
      if (cell.kind === 'time') followTime(cell, text)
      else if (cell.capacity) filled.batches = withTyped(filled.batches, cell.capacity, text)
      else if (cell.kind !== 'longText') kind.followTyping?.(sheet.value!, cell, text)
    },
    /** Whoever only looks into a cell overwrites no other one. */
    leave(cell: Cell, text: string) {
      if (changed.delete(cell) && sheet.value) kind.followLeaving(sheet.value, cell, text)
    },

    tick(cell: Cell, isTicked: boolean) {
      if (cell.kind === 'radio') tickRadio(sheet.value!, cell, isTicked)
      else put(cell, isTicked)
    },

    askOptions: async (cell: Cell): Promise<CellOption[]> =>
      (cell.method ? readOptions(cell, context) : optionsOf(sheet.value!, cell)),
    choose(cell: Cell, { id = '', name }: CellOption) {
      put(cell, cell.kind === 'option' ? id : name)
      followChoice(sheet.value!, cell, name)
    },

    async askCapacities(cell: Cell) {
      filled.batches = withEntered(await readCapacities(cell, context), filled.batches, String(valueOf(cell)))
      hadBatches = filled.batches.some(({ isTicked }) => isTicked)
    },
    /**
     * Writes down the batches, and how many samples each cell gets for them. Whoever confirms them as they were changes
     * nothing: the samples may have been corrected since.
     */
    measure(cell: Cell, batches: readonly Batch[]) {
      const text = capacityText(batches)
      if (text === valueOf(cell) || !(text || hadBatches)) return
      const { key } = sheet.value!
      put(cell, text)
      const sampled = batches.filter(({ is_not_calculate }) => Number(is_not_calculate) !== 1)
      const { [key]: here = [], ...elsewhere } = sampled.length ? calculateInspectionCellData(cell, sampled) : {}
      filled.samples = withResults(filled.samples, cell, elsewhere)
      takeSamples(sheet.value!, here)
    },

    noteSymbol(id: Id) {
      if (!filled.symbols.includes(id)) filled.symbols.push(id)
    },

    isFilled,
    /** Brings back what the server had, also in place of an older draft. */
    async clear() {
      Object.assign(filled, nothingFilled())
      await load()
    },

    /** Others may see the record, but not what has been changed here. */
    hasUnsentChanges: () => isStored(info) && isFilled(),
    giveUp: draft.drop,

    submit: () => kind.submit(context, async () => {
      const content: Filled['content'] = {}
      const toSend = (value: CellValue) => (typeof value === 'object' ? kind.toSend(value) : value)
      for (const [key, values = {}] of Object.entries(await gather())) {
        content[key] = Object.fromEntries(Object.entries(values).map(([field, value]) => [field, toSend(value)]))
      }
      return { content, symbol_id: filled.symbols }
    }).then(draft.drop),
  }
}
