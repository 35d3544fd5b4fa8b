import { computed, shallowRef, watch, type Ref } from 'vue'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { once, shared } from '@/common/timing'
import type { EmploymentTemplate, QuickEntryProject } from './context'
import {
  addWorkType, buildWorkTypesPayload, choiceKey, deleteWorkType, keepChoice, listWorkTypes, optionsOf, readChoice, readWorkType,
  renameWorkType, resolveWorkTypes, saveWorkTypes, type WorkType,
} from './workTypes'

/** For which trades a template takes workers on, and the company's dictionary of trades. */
export function useWorkTypes(
  companyId: Ref<number>, project: Ref<QuickEntryProject | undefined>, template: Ref<EmploymentTemplate | undefined>,
) {
  const dictionary = shallowRef<WorkType[]>()
  const load = shared(async () => { dictionary.value = await listWorkTypes(companyId.value) })

  /** What the template named when it was chosen: some of it may stand in no dictionary. */
  const listed = shallowRef<WorkType[]>([])
  const options = computed(() => optionsOf(dictionary.value ?? [], listed.value))
  const chosen = shallowRef<WorkType[]>([])

  const key = () => choiceKey(companyId.value, project.value?.project_id ?? 0, template.value?.id ?? 0)

  function take(list: readonly Parameters<typeof readWorkType>[0][]) {
    listed.value = list.map(readWorkType)
    chosen.value = resolveWorkTypes(list, options.value)
  }

  watch(() => template.value?.id, async id => {
    take([])
    if (!id) return
    // Without the dictionary the template's own trades can still be chosen.
    if (!dictionary.value) await load().catch(() => {})
    if (template.value?.id !== id) return
    const kept = readChoice(key())
    take(kept.length ? kept : template.value.wage_config)
  }, { immediate: true })

  async function save() {
    const saved = template.value
    if (!saved) return
    const choice = buildWorkTypesPayload(chosen.value)
    keepChoice(key(), choice)
    // What couldn't be saved stays chosen on this phone.
    await saveWorkTypes(companyId.value, saved.id, choice).then(() => { saved.wage_config = choice }, () => {})
  }

  /** The usual trades enter the dictionary once somebody chooses them. */
  const settle = once(async () => {
    for (let isSettled = false; !isSettled;) {
      const next = chosen.value.find(({ id }) => !id)
      if (next) await enter(next)
      isSettled = !next
    }
    await save()
  })

  async function enter(type: WorkType) {
    try {
      await addWorkType(companyId.value, type.name)
      await load()
      chosen.value = resolveWorkTypes(chosen.value, options.value)
      if (chosen.value.some(({ id, name }) => !id && name === type.name)) throw new Error('工种没有进入词典')
    } catch {
      chosen.value = chosen.value.filter(({ name }) => name !== type.name)
      p.t(`工种「${type.name}」保存失败，请重试`)
    }
  }

  function choose(types: WorkType[]) {
    chosen.value = types
    return settle()
  }

  /** Applies a change of the dictionary to what is chosen. */
  async function follow(message: string, addedId?: number) {
    await load()
    p.t(message)
    const known = new Set([...dictionary.value!, ...listed.value].map(({ id }) => id))
    const added = dictionary.value!.filter(({ id }) => id === addedId)
    await choose(resolveWorkTypes([...chosen.value.filter(({ id }) => known.has(id)), ...added], options.value))
  }

  async function add(text: string) {
    const name = text.trim()
    if (!name) return p.t('请输入工种名称')
    const there = dictionary.value?.find(type => type.name === name)
    if (there) {
      p.t(`工种「${name}」已存在`)
      if (!chosen.value.includes(there)) await choose([...chosen.value, there])
      return
    }
    const { message, data } = await busy(addWorkType(companyId.value, name))
    await follow(message || '保存成功', data?.id)
  }

  async function rename(type: WorkType, text: string) {
    const name = text.trim()
    if (!type.id) return add(name)
    if (!name) return p.t('请输入工种名称')
    if (dictionary.value?.some(other => other.id !== type.id && other.name === name)) return p.t(`工种「${name}」已存在`)
    const { message } = await busy(renameWorkType(companyId.value, type, name))
    await follow(message || '保存成功')
  }

  async function remove(type: WorkType) {
    if (!type.id) return p.t('默认工种无需删除，取消勾选即可')
    await busy(deleteWorkType(companyId.value, type))
    listed.value = listed.value.filter(({ id }) => id !== type.id)
    await follow('删除成功')
  }

  return { options, chosen, hasDictionary: computed(() => Boolean(dictionary.value?.length)), choose, add, rename, remove }
}
