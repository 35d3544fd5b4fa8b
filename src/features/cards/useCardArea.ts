import { computed, ref, watch, type Ref } from 'vue'
import { recordOf, type Id, type Named } from '@/common/answers'
import { getCachedProjectId } from '@/common/format/records'
import type { Answer } from '@/common/request'
import { useRecord } from '@/common/useRecord'
import { showToast } from '@/kit/feedback'
import { storage } from '@/kit/storage'

/** What a page can be narrowed by: the projects, and each other kind by the id of its project. */
export type CardOptions = { project?: readonly Named[] } & Record<string, unknown>

export interface CardPicker {
  label: string
  /** Of the filter. */
  field: string
  /** Of the options. */
  kind: string
  /** Where options aren't written as `id` and `name`; a text is both. */
  toOption?: (option: never) => Named
  /** Begins with "全部". */
  hasAll?: boolean
}

export type CardFilter = { project_id: Id } & Record<string, Id>

/** With nothing to tell, the server sends an empty list in a record's place; without either the load has failed. */
export const recordIn = <T extends object>(answer: Answer<T | null | undefined>): Partial<T> =>
  (Array.isArray(answer.data) ? {} : recordOf(answer))
export const optionsOf = (answer: Answer<CardOptions | null | undefined>) => recordIn(answer) as CardOptions

interface CardArea<T> {
  readOptions: () => Promise<CardOptions>
  pickers?: readonly CardPicker[]
  hasDays?: boolean
  ask: (filter: CardFilter) => Promise<T>
}

/** A page about cards and tanks: they all work on one project, which the phone remembers, and narrow what they show of it. */
export function useCardArea<T>({ readOptions, pickers = [], hasDays = false, ask }: CardArea<T>) {
  const open: Record<string, Id> = Object.fromEntries(pickers.map(({ field }) => [field, '']))
  if (hasDays) Object.assign(open, { start_time: '', end_time: '' })
  const filter = ref<CardFilter>({ project_id: '', ...open })

  const options = useRecord(readOptions, { reloads: 'never' })
  const projects = computed(() => options.record.value?.project ?? [])
  function choicesOf({ kind, toOption, hasAll }: CardPicker, project = filter.value.project_id): Named[] {
    const list = (options.record.value?.[kind] as Record<Id, never[]> | undefined)?.[project] ?? []
    return [...hasAll ? [{ id: '', name: '全部' }] : [], ...toOption ? list.map(toOption) : list]
  }

  function chooseProject(project_id: Id) {
    storage.set('cardProjectId', project_id)
    const lost = pickers.filter(picker => choicesOf(picker, project_id).every(({ id }) => id !== filter.value[picker.field]))
    filter.value = { ...filter.value, ...Object.fromEntries(lost.map(({ field }) => [field, ''])), project_id }
  }
  watch(projects, list => {
    const id = getCachedProjectId(list)
    if (id !== '') chooseProject(id)
  })

  const askForProject = async () => (filter.value.project_id === '' ? undefined : ask({ ...filter.value }))
  /** Asking once more begins anew, with nothing ticked or typed. */
  const searches = ref(0)
  const found = useRecord(askForProject, { query: () => [filter.value, searches.value] })

  function search() {
    if (filter.value.project_id === '') showToast('请选择项目')
    else searches.value++
  }

  return {
    filter,
    projects,
    pickers,
    hasDays,
    choicesOf,
    chooseProject,
    /** There is no project to choose. */
    isEmpty: computed(() => options.record.value !== undefined && filter.value.project_id === ''),
    found: found.record,
    hasFailed: computed(() => options.hasFailed.value || found.hasFailed.value),
    load: () => (options.record.value ? found.load() : options.load()),
    search,
    /** Keeps the project alone, and takes up what is given. */
    reset(given: Partial<CardFilter> = {}) {
      filter.value = { project_id: filter.value.project_id, ...open, ...given } as CardFilter
      search()
    },
  }
}

export type CardAreaState = Pick<
  ReturnType<typeof useCardArea>,
  'filter' | 'projects' | 'pickers' | 'hasDays' | 'choicesOf' | 'chooseProject' | 'search' | 'reset'
>

export interface FoundRows<Row> {
  found: Readonly<Ref<readonly Row[] | undefined>>
  hasFailed: Readonly<Ref<boolean>>
  isEmpty: Readonly<Ref<boolean>>
  load: () => Promise<unknown>
}
