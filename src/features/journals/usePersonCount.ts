import { computed, reactive, ref, watch } from 'vue'
import type { Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { latest } from '@/common/latest'
import { failText } from '@/common/locate'
import type { MediaItem } from '@/components/upload/mediaItem'
import type { JournalForm } from './journalForm'
import { COUNT_RULE, countLine, isHeadCount, readLine, withLine, type CountedPhoto } from './personCount'

export interface CountablePhoto extends CountedPhoto {
  url: string
  fullUrl?: string
  /** Its place among the photos, from 1. */
  number: number
}

/** Lets the server count; what it couldn't do is a text to show. */
export async function countPeople(xfileid: number): Promise<{ count: number | ''; message: string }> {
  try {
    const { data } = await api.worklogcountperson<{ count?: Numeric } | null>({ xfileid }, { isSilent: true })
    return isHeadCount(data?.count) ? { count: Number(data!.count), message: '' } : { count: '', message: '未识别到人数，请手动填写' }
  } catch (failure) {
    return { count: '', message: failText(failure, '识别失败，请手动填写') }
  }
}

const isPhoto = ({ id, type = 'image' }: MediaItem) => Boolean(id) && type === 'image'

/** The people on the photos of an inspection: asked about, counted, corrected, and named at the end of its text. */
export function usePersonCount(form: JournalForm, whenWritten = async () => {}) {
  const photos = computed(() => form.workContentFiles.filter(isPhoto).map(({ id, url, fullUrl }, index): CountablePhoto => ({
    ...form.personCountRows.find(row => row.id === Number(id)) ?? { id: Number(id), enabled: false, count: '', countOrder: 0 },
    url,
    fullUrl,
    number: index + 1,
  })))
  const line = computed(() => countLine(photos.value, form.personCountMode))

  function writeLine() {
    if (!form.personCountManaged) return
    form.Content = withLine(form.Content, form.personCountAppliedLine, line.value)
    form.personCountAppliedLine = line.value
  }

  const told = form.personCountManaged ? undefined : readLine(form.Content, photos.value.length)
  if (told) {
    Object.assign(form, {
      personCountRows: photos.value.map(({ id }, index) => ({ id, enabled: true, count: told.counts[index]!, countOrder: index + 1 })),
      personCountMode: told.mode,
      personCountManaged: true,
      personCountAppliedLine: told.line,
    })
  }
  // A count may come while somebody types, whose next letter would land amid the new line.
  watch(line, () => whenWritten().then(writeLine))

  function change(id: number, facts: Partial<CountedPhoto>) {
    const isCounted = facts.count !== undefined ? isHeadCount(facts.count) : facts.enabled === true
    const { enabled, count, countOrder } = photos.value.find(photo => photo.id === id)!
    const last = Math.max(0, ...form.personCountRows.map(row => row.countOrder))
    const row = { id, enabled, count, countOrder: isCounted ? last + 1 : countOrder, ...facts }
    form.personCountRows = [...form.personCountRows.filter(other => other.id !== id), row]
    form.personCountManaged = true
  }

  /** What is going on with each photo. */
  const notes = reactive<Record<number, { message: string; isLoading: boolean }>>({})
  const turns = new Map<number, ReturnType<typeof latest>>()
  const startTurn = (id: number) => {
    if (!turns.has(id)) turns.set(id, latest())
    return turns.get(id)!.start()
  }
  function note(id: number, message = '') {
    startTurn(id)
    notes[id] = { message, isLoading: false }
  }

  async function recognise(id: number) {
    const isCurrent = startTurn(id)
    notes[id] = { message: '正在识别人数…', isLoading: true }
    const { count, message } = await countPeople(id)
    if (!isCurrent() || !photos.value.some(photo => photo.id === id)) return
    notes[id] = { message, isLoading: false }
    if (count !== '') change(id, { count })
  }

  const waiting = ref<number[]>([])
  const asked = computed(() => waiting.value.flatMap(id => photos.value.find(photo => photo.id === id) ?? [])[0])

  return {
    photos,
    line,
    notes,
    writeLine,
    recognise,

    /** The photo about which the user is to say whether its people count: one that comes up later waits, wherever it stands. */
    asked: computed(() => (form.logType === 0 ? asked.value : undefined)),
    ask(item: MediaItem) {
      if (isPhoto(item)) waiting.value = [...waiting.value, Number(item.id)]
    },
    settle(id: number, count?: number) {
      waiting.value = waiting.value.filter(other => other !== id)
      if (count !== undefined && photos.value.some(photo => photo.id === id)) change(id, { enabled: true, count })
    },

    choose({ id, count }: CountablePhoto, enabled: boolean) {
      note(id)
      change(id, { enabled })
      if (enabled && !isHeadCount(count)) void recognise(id)
    },
    type(id: number, count: string) {
      note(id, isHeadCount(count) ? '' : COUNT_RULE)
      change(id, { count })
    },
    setMode(mode: JournalForm['personCountMode']) {
      form.personCountMode = mode
      form.personCountManaged = true
    },

    /** The text stays, without those counted. */
    clear() {
      waiting.value = []
      form.Content = withLine(form.Content, form.personCountAppliedLine, '')
      Object.assign(form, { personCountRows: [], personCountMode: 'add', personCountManaged: false, personCountAppliedLine: '' })
    },

    /** What is still open; empty when nothing is. */
    fault() {
      const counted = photos.value.filter(({ enabled }) => enabled)
      if (asked.value || counted.some(({ id }) => notes[id]?.isLoading)) return '请完成人数识别与确认后再提交'
      const blank = counted.find(({ count }) => !isHeadCount(count))
      return blank ? `请填写照片${blank.number}的人数，须为大于或等于0的整数` : ''
    },
  }
}

export type PersonCounting = ReturnType<typeof usePersonCount>
