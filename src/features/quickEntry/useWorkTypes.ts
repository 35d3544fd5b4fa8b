import { computed, reactive, shallowRef, watch, type Ref } from 'vue'
import { busy } from '@/common/busy'
import { merge } from '@/common/merge'
import { p } from '@/common/p'
import { glance } from '@/common/request'
import { shared } from '@/common/timing'
import { readContext, type EmploymentTemplate, type QuickEntryProject } from './context'
import {
  addWorkType, buildWorkTypesPayload, choiceKey, deleteWorkType, forgetChoice, keepChoice, listWorkTypes, optionsOf, readChoice,
  readWorkType, renameWorkType, resolveWorkTypes, saveWorkTypes, type WorkType,
} from './workTypes'

/** For which trades a template takes workers on, and the company's dictionary of trades. */
export function useWorkTypes(
  companyId: Ref<number>, project: Ref<QuickEntryProject | undefined>, template: Ref<EmploymentTemplate | undefined>,
) {
  const dictionary = shallowRef<WorkType[]>()
  const load = shared(async () => { dictionary.value = await listWorkTypes(companyId.value) })

  /** What the template named when it was chosen: some of it may stand in no dictionary. */
  const listed = shallowRef<WorkType[]>([])
  /** Until the dictionary has come, there is what the template names. */
  const options = computed(() => (dictionary.value ? optionsOf(dictionary.value, listed.value) : listed.value))
  const chosen = shallowRef<WorkType[]>([])

  /** What each template has on the server, as far as this page knows. */
  const stored = new WeakMap<EmploymentTemplate, WorkType[]>()
  const typesOf = ({ wage_config }: EmploymentTemplate) => buildWorkTypesPayload(wage_config.map(readWorkType))
  const readTemplates = () => glance(async () => (await readContext(companyId.value)).projects.flatMap(({ specialties }) => specialties))
  /** Asked for while somebody still chooses, so that nobody waits for it. */
  let newest: ReturnType<typeof readTemplates> | undefined

  const key = () => choiceKey(companyId.value, project.value?.project_id ?? 0, template.value?.id ?? 0)

  function take(list: readonly Parameters<typeof readWorkType>[0][]) {
    listed.value = list.map(readWorkType)
    chosen.value = resolveWorkTypes(list, options.value)
  }

  watch(key, async place => {
    take([])
    if (!template.value) return
    if (!dictionary.value) await load().catch(() => {})
    if (key() !== place) return
    const own = template.value.wage_config
    if (!stored.has(template.value)) stored.set(template.value, typesOf(template.value))
    const choice = readChoice(place)
    // The office may have taken some away since.
    const there = new Set([...dictionary.value ?? choice, ...own.map(readWorkType)].map(({ id }) => id))
    const kept = choice.filter(({ id }) => there.has(id))
    take(kept.length ? kept : own)
    // Where it couldn't be saved, or somebody else has chosen since: the code must offer what the form shows.
    if (kept.length && chosen.value.length) template.value.wage_config = buildWorkTypesPayload(chosen.value)
  }, { immediate: true })

  const known = (name: string) => dictionary.value?.find(type => type.name === name)

  /** The usual trades enter the dictionary once somebody chooses them. */
  async function enter(name: string) {
    // Somebody else may have been faster: what counts is that the dictionary has it.
    await addWorkType(companyId.value, name).catch(() => {})
    await load().catch(() => {})
    const entered = known(name)
    if (!entered) p.t(`工种「${name}」保存失败，请重试`)
    chosen.value = chosen.value.flatMap(type => (type.id || type.name !== name ? type : entered ?? []))
  }

  async function save(types: WorkType[], saved: EmploymentTemplate, place: string, asked = readTemplates()) {
    for (const { id, name } of types) if (!id && !known(name)) await enter(name)
    const mine = buildWorkTypesPayload(types.flatMap(type => (type.id ? type : known(type.name) ?? [])))
    // Nobody has chosen what only a failure has left.
    if (types.length && !mine.length) return
    keepChoice(place, mine)
    // It holds here even where it can't be saved.
    saved.wage_config = mine
    const now = (await asked)?.find(({ id }) => id === saved.id)
    const choice = now ? merge({ began: stored.get(saved), mine, now: typesOf(now) }).merged : mine
    await saveWorkTypes(companyId.value, saved.id, choice)
    stored.set(saved, choice)
    // From now on the office may change it, unless more has been chosen meanwhile.
    if (JSON.stringify(readChoice(place)) !== JSON.stringify(mine)) return
    forgetChoice(place)
    saved.wage_config = choice
    if (choice !== mine && key() === place) take(choice)
  }

  /** One save after the other, so that the last choice is the one that stays. */
  let saving = Promise.resolve()
  const unsaved = shallowRef(0)
  function choose(types: WorkType[]) {
    const [saved, place] = [template.value!, key()]
    chosen.value = types
    keepChoice(place, buildWorkTypesPayload(types))
    unsaved.value++
    // What couldn't be saved stays chosen on this phone.
    const asked = newest
    newest = undefined
    saving = saving.then(() => save(types, saved, place, asked)).catch(() => {}).finally(() => { unsaved.value-- })
  }

  /** Whoever is refused gets the dictionary anew: somebody else may have been faster. */
  const change = <T>(work: Promise<T>) => busy(work.catch(async (reason: unknown) => {
    await load()
    throw reason
  }))

  /** Applies a change of the dictionary to what is chosen. */
  async function follow(message: string, addedId?: number) {
    p.t(message)
    await load()
    const there = new Set([...dictionary.value!, ...listed.value].map(({ id }) => id))
    const added = dictionary.value!.filter(({ id }) => id === addedId)
    choose(resolveWorkTypes([...chosen.value.filter(({ id }) => there.has(id)), ...added], options.value))
  }

  async function add(text: string) {
    const name = text.trim()
    if (!name) return p.t('请输入工种名称')
    const there = known(name)
    if (there) {
      p.t(`工种「${name}」已存在`)
      if (!chosen.value.some(({ id }) => id === there.id)) choose([...chosen.value, there])
      return
    }
    const { message, data } = await change(addWorkType(companyId.value, name))
    await follow(message || '保存成功', Number(data?.id))
  }

  async function rename(type: WorkType, text: string) {
    const name = text.trim()
    if (!type.id) return add(name)
    if (!name) return p.t('请输入工种名称')
    if (dictionary.value?.some(other => other.id !== type.id && other.name === name)) return p.t(`工种「${name}」已存在`)
    const { message } = await change(renameWorkType(companyId.value, type, name))
    await follow(message || '保存成功')
  }

  async function remove(type: WorkType) {
    if (!type.id) return p.t('默认工种无需删除，取消勾选即可')
    await change(deleteWorkType(companyId.value, type))
    listed.value = listed.value.filter(({ id }) => id !== type.id)
    await follow('删除成功')
  }

  /** What the picker offers, once it is known what the dictionary holds. */
  const choices = reactive({
    list: options,
    hasFailed: false,
    async ready() {
      newest = saving.then(readTemplates)
      // What enters the dictionary as its first trade takes the usual ones off the list: not while somebody ticks them.
      if (chosen.value.some(({ id }) => !id)) await busy(saving)
      if (!dictionary.value) await busy(load()).catch(() => {})
      return Boolean(dictionary.value)
    },
  })

  return {
    choices,
    chosen,
    hasDictionary: computed(() => Boolean(dictionary.value?.length)),
    /** The template doesn't have yet what was chosen for it. */
    isSaving: computed(() => unsaved.value > 0),
    choose,
    add,
    rename,
    remove,
  }
}
