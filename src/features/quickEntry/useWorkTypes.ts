import { computed, reactive, shallowRef, watch, type Ref } from 'vue'
import { rowWith } from '@/common/answers'
import { busy } from '@/common/busy'
import { mergeSince } from '@/common/merge'
import { p } from '@/common/p'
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

  /** Brings in what others have chosen for each template since its trades were last shown or saved. */
  const bringIn = new WeakMap<EmploymentTemplate, ReturnType<typeof mergeSince<WorkType[]>>>()
  const typesOf = ({ wage_config }: EmploymentTemplate) => buildWorkTypesPayload(wage_config.map(readWorkType))

  const key = () => choiceKey(companyId.value, project.value?.project_id ?? 0, template.value?.id ?? 0)

  function take(list: readonly Parameters<typeof readWorkType>[0][]) {
    listed.value = list.map(readWorkType)
    chosen.value = resolveWorkTypes(list, options.value)
  }

  watch(key, async place => {
    take([])
    if (!template.value) return
    if (!bringIn.has(template.value)) bringIn.set(template.value, mergeSince(typesOf(template.value)))
    if (!dictionary.value) await load().catch(() => {})
    if (key() !== place) return
    const own = template.value.wage_config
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

  /** What is chosen holds here from now on, even where it can't be saved. */
  async function hold(types: WorkType[], saved: EmploymentTemplate, place: string) {
    const unknown = types.filter(({ id }) => !id)
    for (const { name } of unknown) if (!known(name)) await enter(name)
    const mine = buildWorkTypesPayload(types.flatMap(type => (type.id ? type : known(type.name) ?? [])))
    // Nobody has chosen what only a failure has left.
    if (types.length && !mine.length) throw new Error('No trade has entered the dictionary')
    if (unknown.length) keepChoice(place, mine)
    saved.wage_config = mine
    return mine
  }

  async function save(mine: WorkType[], saved: EmploymentTemplate, place: string) {
    // A colleague may have chosen others since.
    const { projects } = await readContext(companyId.value)
    const now = rowWith(saved.id, projects.flatMap(({ specialties }) => specialties))
    const choice = bringIn.get(saved)!(mine, typesOf(now))
    await saveWorkTypes(companyId.value, saved.id, choice)
    const isNewest = JSON.stringify(readChoice(place)) === JSON.stringify(mine)
    if (!isNewest) return
    bringIn.set(saved, mergeSince(choice))
    // From now on the office may change it.
    forgetChoice(place)
    saved.wage_config = choice
    if (choice !== mine && key() === place) take(choice)
  }

  /** Choices that no code can offer yet. */
  const entering = shallowRef(0)
  /** One after the other, so that the last choice is the one that stays. No code waits until they are saved. */
  let holding = Promise.resolve<unknown>(undefined)
  let saving = Promise.resolve()
  function choose(types: WorkType[]) {
    const [saved, place] = [template.value!, key()]
    chosen.value = types
    keepChoice(place, buildWorkTypesPayload(types))
    entering.value++
    const held = holding.then(() => hold(types, saved, place)).finally(() => { entering.value-- })
    holding = held.catch(() => {})
    // What couldn't be saved stays chosen on this phone.
    saving = saving.then(async () => save(await held, saved, place)).catch(() => {})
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
      // What enters the dictionary as its first trade takes the usual ones off the list: not while somebody ticks them.
      if (chosen.value.some(({ id }) => !id)) await busy(holding)
      if (!dictionary.value) await busy(load()).catch(() => {})
      return Boolean(dictionary.value)
    },
  })

  return {
    choices,
    chosen,
    hasDictionary: computed(() => Boolean(dictionary.value?.length)),
    /** A code made now would lack what was chosen. */
    isEntering: computed(() => entering.value > 0),
    choose,
    add,
    rename,
    remove,
  }
}
