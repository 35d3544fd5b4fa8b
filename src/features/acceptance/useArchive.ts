import { computed, reactive, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { copy } from '@/common/format'
import { useOthersChanges } from '@/common/othersChanges'
import { p } from '@/common/p'
import { glance } from '@/common/request'
import { save } from '@/common/saving'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { arePhotosSent } from '@/components/upload/photos'
import { useDraft } from '@/features/account/useDraft'
import { findParts, partsName, type PartSelection } from '@/features/project/parts'
import { chooseAction, showToast } from '@/kit/feedback'
import { TransportError } from '@/kit/http'
import { firstLeaf, readAxes, readPlaces } from './archivePlaces'
import {
  addArchive, begunItems, changeArchive, hasBegun, listArchives, listItems, missingIn, newArchive, readArchive, readArchiveProject,
  toRecord, withNextNumbers, type ArchiveRow,
} from './archives'

/** The documents of a project that are being put into its archive. */
export function useArchive(id: number, name: string) {
  const form = reactive(newArchive())
  const draft = useDraft(`archive_${id}`, form, { makes: addArchive.lookAhead({ proid: id }), isBegun: () => hasBegun(form), goesOn: true })
  // The numbers of the others may have been given to somebody else since.
  form.items = begunItems(form)
  const others = useOthersChanges(shallowRef(form), async () => {
    const { id: stored, documents } = form.stored!
    const now = (await glance(() => listArchives(id)))?.find(archive => archive.id === stored)
    return readArchive(stored, now?.documents ?? documents)
  })
  if (form.stored) others.begin(form.stored.began as typeof form)

  const { record: project, hasFailed, load } = useRecord(async () => {
    const { types, firms } = await readArchiveProject(id)
    if (!hasBegun(form)) Object.assign(form, firms)
    if (!types.length) p.t('请先进行类型/地区归档')
    else if (!types.some(type => type.id === form.typeId)) form.typeId = types[0]!.id
    return types
  }, { reloads: 'never' })

  const items = computed(() => form.items[form.typeId])
  const { hasFailed: lacksItems, load: loadItems } = useRecord(async () => {
    const { typeId } = form
    if (typeId) form.items[typeId] ??= await listItems(id, typeId)
  }, { reloads: 'never', query: () => form.typeId })

  function takePart({ parents, parts }: PartSelection) {
    const isSame = parts[0]?.id === form.part.parts[0]?.id
    // A draft needs none of the thousands of parts that lie beside it.
    form.part = { parents: parents.map(parent => ({ ...parent, children: undefined })), parts }
    // What is told of another place holds no longer.
    if (!isSame) Object.assign(form, { building: '', floors: '', section: '', axis: '' })
  }
  const { record: places } = useRecord(async () => (form.typeId ? readPlaces(id, form.typeId) : undefined), {
    reloads: 'never', query: () => form.typeId,
  })
  watch(places, found => {
    const { parents, parts } = form.part
    // An archive that was taken up again names its place itself.
    if (!found || (!parts.length && (form.floors || form.axis))) return
    const kept = findParts(found.buildings, 'id', parents.map(node => node.id), parts.map(node => node.id))
    takePart(kept.parts.length ? kept : firstLeaf(found.buildings))
  })

  const part = computed(() => form.part.parts[0])
  const { record: axes, load: loadAxes } = useRecord(async () => part.value && readAxes(id, form.typeId, part.value), {
    reloads: 'never', query: () => [form.typeId, part.value?.id],
  })
  watch(axes, found => { if (found) form.axis = found.text })

  /** Where they can't be read, the old ones stay, or somebody has to type some. */
  async function takeNextNumbers(otherwise?: 'typed') {
    const { typeId } = form
    const items = await glance(() => listItems(id, typeId)) ?? (otherwise && [])
    if (items) form.items[typeId] = withNextNumbers(form.items[typeId]!, items)
  }

  async function takeUp(stored: ArchiveRow) {
    const title = hasBegun(form) ? '会替换“发起提交”中正在填写的内容' : undefined
    const isChange = await chooseAction(['修改这条归档', '另存为新归档'], { title }) === 0
    await busy(async () => {
      const archive = await readArchive(stored.id, isChange ? stored.documents : [])
      others.begin(archive)
      Object.assign(form, archive, isChange && { stored: { ...stored, began: copy(archive) } })
      if (!isChange) await takeNextNumbers('typed')
    })
    p.t('已填入“发起提交”')
  }

  /** What was to correct an archive is archived beside it, also when that is gone by now. */
  function makeNew() {
    form.stored = undefined
    return busy(takeNextNumbers('typed'))
  }

  async function send() {
    if (form.stored) return others.send(() => changeArchive(form.stored!.id, toRecord(id, name, form)))
    // Others may have archived since these were proposed.
    if (!form.mayHaveArrived) await takeNextNumbers()
    form.mayHaveArrived = true
    try {
      return await addArchive(id, name, form)
    } catch (failure) {
      form.mayHaveArrived = failure instanceof TransportError
      throw failure
    }
  }

  const submit = once(async () => {
    const ticked = items.value?.filter(({ isTicked }) => isTicked) ?? []
    if (!await arePhotosSent(ticked.flatMap(({ photos }) => photos), { needsAll: true })) return
    const missing = missingIn(ticked)
    if (missing) return p.t(missing)
    const said = form.stored ? '重新提交成功' : '添加成功'
    await save(async () => {
      await send()
      Object.assign(form, { stored: undefined, mayHaveArrived: false })
      await takeNextNumbers('typed')
      draft.drop()
    })
    // Masked: a second tap would archive the same again.
    showToast(said, { icon: 'success', mask: true })
  })

  return {
    form, types: project, items, axes, hasFailed, load, lacksItems, loadItems, loadAxes, takePart, takeUp, makeNew, submit,
    partLabel: computed(() => places.value?.partName || '楼号/楼层/施工段'),
    axisLabel: computed(() => places.value?.axisName || '施工段位置'),
    partText: computed(() => (part.value ? partsName(form.part) : form.floors)),
  }
}
