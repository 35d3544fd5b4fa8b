import { inject, nextTick, onScopeDispose, provide, toRaw, watch, type InjectionKey, type Ref } from 'vue'
import { askModal, chooseAction } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { usePage } from '@/kit/pages'
import { hasTouchedSince } from '@/kit/taps'
import { copy, isRecord } from './format'
import { isSame, merge, writeInto, type Clash } from './merge'
import { beforeSending } from './saving'

/** A field as the user knows it: what it is called, and how it writes a value. */
interface ShownField {
  label: () => string
  value: () => unknown
  textOf?: (value: unknown) => string
}

type Fields = Set<ShownField & { began: unknown }>
const fieldsKey: InjectionKey<Fields> = Symbol('fields')

function addField(fields: Fields, field: ShownField) {
  const shown = { ...field, began: field.value() }
  fields.add(shown)
  onScopeDispose(() => fields.delete(shown))
}

/** Lets a form name what the user and somebody else have both changed. Its rows do so by themselves. */
export function nameField(field: ShownField) {
  const fields = inject(fieldsKey, undefined)
  if (fields) addField(fields, field)
}

const LONG = 60

/** Long texts are shown from where they differ. */
function excerpt(text: string, other: string) {
  if (text.length <= LONG) return text
  const same = [...text].findIndex((sign, place) => sign !== other[place])
  const start = Math.max(0, same - 10)
  return `${start ? '…' : ''}${text.slice(start, start + LONG)}${text.length > start + LONG ? '…' : ''}`
}

/** What the user has changed in a row. */
function changesIn({ began, mine, now }: Clash): Clash[] {
  const [before, own, other] = [began, mine, now].map(row => (isRecord(row) ? row : undefined))
  return Object.entries(own ?? {}).filter(([name, value]) => !isSame(value, before?.[name]))
    .map(([name, value]) => ({ began: before?.[name], mine: value, now: other && (other[name] ?? '') }))
}

/** What the user and somebody else have both changed, as the user reads it. */
interface Contested {
  label: string
  mine: string
  now: string
}

function toRead(clashes: readonly Clash[], fields: Fields): Contested[] {
  function fieldOf({ began, mine }: Clash) {
    const holding = [...fields].filter(({ value }) => isSame(value(), mine))
    return holding.find(field => isSame(field.began, began)) ?? holding[0]
  }
  // No field shows a whole row; what none shows goes along with the rest.
  return clashes.flatMap(clash => (fieldOf(clash) ? clash : changesIn(clash))).flatMap(clash => {
    const field = fieldOf(clash)
    if (!field?.label()) return []
    const textOf = (value: unknown) => (value === undefined ? '已删除' : field.textOf?.(value) || String(value))
    return { label: field.label(), mine: textOf(clash.mine), now: textOf(clash.now) }
  })
}

/** Whether what the user has changed holds, where somebody else has changed the same. Leaving the question sends nothing. */
export async function askWhoseHolds(contested: readonly Contested[]) {
  const list = (whose: 'mine' | 'now', other: 'mine' | 'now') =>
    contested.map(({ label, [whose]: text, [other]: against }) => `${label}：${excerpt(text, against) || '空'}`).join('\n')
  const choice = await chooseAction([
    { name: '保留我的修改', note: list('mine', 'now') },
    { name: '采用对方的修改', note: list('now', 'mine') },
  ], { title: '在您填写期间，其他人也作了修改' })
  return choice === 0
}

/** Whoever changes one thing changes only that: before a form is sent, what others have changed meanwhile comes into it. */
export function useOthersChanges<T extends object>(form: Ref<T | undefined>, ask: () => Promise<T>) {
  const { key, isOnTop } = usePage()
  let began: T | undefined
  let found: T | undefined
  let sent: T | undefined
  let shownAt = -Infinity
  watch(form, () => { if (!hasTouchedSince(shownAt)) found = copy(form.value) }, { deep: true })

  const fields: Fields = new Set()
  provide(fieldsKey, fields)

  async function takeIn() {
    if (!form.value) return
    const now = await ask().catch(async (reason: unknown) => {
      // Perhaps the record is gone: what was typed can still be read.
      if (!(reason instanceof TransportError) && isOnTop()) {
        const text = `${typeof reason === 'string' ? reason : '没有读到最新内容'}。可能已被其他人删除，您填写的内容仍保留在本页。`
        await askModal({ title: '没有保存', text, cancelText: null })
      }
      throw reason
    })
    const versions = { began, found, sent, mine: toRaw(form.value), now }
    const { merged: own, clashes } = merge(versions)
    const merged = clashes.length && !await askWhoseHolds(toRead(clashes, fields)) ? merge(versions, 'now').merged : own
    const stored = began = copy(now)
    found = undefined
    writeInto(form.value, merged)
    // What follows in the form from a change would else undo the next one.
    await nextTick()
    writeInto(form.value, merged)
    sent = copy(form.value)
    return stored
  }
  onScopeDispose(beforeSending(key, takeIn))

  function begin(answer: T) {
    began = copy(answer)
    found = sent = undefined
  }

  return {
    takeIn,
    begin,
    /** What changes from now on, before the user touches anything, is the form's own doing. */
    show(answer: T) {
      begin(answer)
      shownAt = performance.now()
    },
    /** For what the page itself draws, and no row. */
    nameField: (field: ShownField) => addField(fields, field),
    /** Saves a form that stays open: the next change begins with what is stored then. */
    async send<Answer>(sending: () => Promise<Answer>) {
      await takeIn()
      const answer = await sending()
      if (form.value) begin(form.value)
      return answer
    },
  }
}
