import { onScopeDispose, reactive, watch } from 'vue'
import type { Id } from '@/common/answers'
import { busy } from '@/common/busy'
import { sessionToken } from '@/common/session'
import { useForm } from '@/common/useRecord'
import { useDraft } from '@/features/account/useDraft'
import { TransportError } from '@/kit/http'
import { contentOf, joinRows, takeIds, type MoneyForm, type MoneyRow } from './moneyRows'

/**
 * A form that changes the amounts that are stored and adds others. These have a draft, which outlasts an ended login or app;
 * what is stored always comes from the server.
 */
export function useMoneyForm<Form extends MoneyForm>(
  name: string, read: () => Promise<Form>, save: (form: Form) => Promise<unknown>,
) {
  const added = reactive<{ rows: MoneyRow[]; known: Id[] }>({ rows: [], known: [] })
  const draft = useDraft(name, added, {
    isBegun: () => added.rows.some(({ money, remark, photos }) => money || remark || photos.length),
    until: ({ rows }) => `${rows[0]!.time} 23:59`,
  })
  const { form, hasFailed, load } = useForm(async () => {
    const stored = await read()
    takeIds(added.rows, stored.rows, added.known)
    return { ...stored, rows: joinRows(stored.rows, added.rows) }
  })
  watch(() => form.value?.rows.filter(({ id }) => !id), rows => { if (rows) added.rows = rows })
  // Whoever goes back without sending gives up what is new. An ended login or app only interrupts.
  onScopeDispose(() => { if (form.value && sessionToken() && !added.rows.some(({ sent }) => sent)) draft.drop() })

  /** Finds out which of the rows have arrived whose answer was lost. */
  async function settle() {
    if (!added.rows.some(({ sent }) => sent)) return
    const { id, rows } = await busy(read())
    form.value!.id = id
    takeIds(added.rows, rows, added.known)
  }

  async function send() {
    await settle()
    added.known = form.value!.rows.flatMap(({ id }) => id ?? [])
    for (const row of added.rows) row.sent = contentOf(row)
    await save(form.value!).catch((reason: unknown) => {
      // What was refused isn't there, and may be given up.
      if (!(reason instanceof TransportError)) for (const row of added.rows) row.sent = undefined
      throw reason
    })
    draft.drop()
  }

  return { form, hasFailed, load, settle, send }
}
