import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { useRecord } from '@/common/useRecord'
import { useDraft } from '@/features/account/useDraft'
import { storage } from '@/kit/storage'
import { contactsDraft, type ContactPlace, type ContactRow } from './contacts'
import { readFirms } from './firms'
import { addProject, describeWork, readBody, sendProject, type ProjectForm, type ProjectRecord } from './projectForm'
import { getHiddenUnits, getUnitData, listSpecialities, missingLeader, readCommonParam, withFirms, type UnitKind } from './units'

/** What the form of a project holds, and what follows from its choices. */
export function useProjectForm(start: ProjectForm, record?: ProjectRecord) {
  const form = reactive(start)
  if (!record) useDraft('project_form', form, {
    makes: addProject,
    fields: [
      'category_id', 'inncode', 'title', 'radius', 'province_id', 'acceptance_specification_id', 'own_company_id',
      'acceptance_category_id', 'floor', 'firms',
    ],
  })
  watch(() => form.category_id, () => Object.assign(form, { floor: [], firms: {} }), { flush: 'sync' })

  const units = ref<UnitKind[]>([])
  const { record: catalogue, hasFailed: lacksFirms, load: loadFirms } = useRecord(readFirms, { dropsOutdated: true })

  const turns = latest()
  /** What the category offers; nothing until it has come. */
  const { record: offer, hasFailed: lacksOffer, load: loadOffer } = useRecord(async () => {
    const isCurrent = turns.start()
    const [common, body] = await Promise.all([
      readCommonParam(form.category_id, form.firms),
      record ? undefined : readBody(form.category_id),
    ])
    if (isCurrent()) {
      units.value = common.units
      if (body) Object.assign(form, { body_category_id: body.id, nav: body.nav })
    }
    return { regions: common.regions, template: body?.items ?? [] }
  }, { reloads: 'never', query: () => form.category_id })

  const isLoaded = computed(() => Boolean(offer.value && catalogue.value))
  const hasFailed = computed(() => lacksOffer.value || lacksFirms.value)
  const loadMissing = () => Promise.all([lacksOffer.value && loadOffer(), lacksFirms.value && loadFirms()])

  const isSame = (one: object, other: object) => JSON.stringify(one) === JSON.stringify(other)
  const firmsIn = () =>
    ({ ...getHiddenUnits(record ? form.firms : {}, units.value), ...getUnitData(units.value, catalogue.value!.firms) })
  watch([isLoaded, units, catalogue], () => {
    if (!isLoaded.value) return
    const firms = firmsIn()
    // A form that was only looked at leaves no draft.
    if (!isSame(firms, form.firms)) form.firms = firms
  }, { deep: true })
  // Somebody else may have changed them, too.
  watch(() => form.firms, firms => {
    if (record && isLoaded.value && !isSame(firms, firmsIn())) units.value = withFirms(units.value, firms)
  }, { deep: true })

  // The specialities of the own company depend on all three.
  watch(() => [form.category_id, form.province_id, form.acceptance_specification_id], () => { form.own_company_id = '' })

  const specifications = computed(() =>
    offer.value?.regions.find(({ id }) => id === form.province_id)?.specifications ?? [])
  /** What the new category or region doesn't have would be sent without being seen. */
  function dropOutdated() {
    if (!offer.value!.regions.some(({ id }) => id === form.province_id)) form.province_id = ''
    if (!specifications.value.some(({ id }) => id === form.acceptance_specification_id)) form.acceptance_specification_id = ''
  }
  watch(() => form.province_id, dropOutdated)
  watch(offer, now => { if (now && !record) dropOutdated() })

  const specialities = shallowRef<{ id: number; label: string }[]>([])
  const isChoosing = shallowRef(false)

  /** Which part the user's own company takes, and what it brings; a text says what must be chosen before. */
  async function selectUnit({ id, specialties }: UnitKind) {
    if (record?.own_company_id && form.own_company_id && form.own_company_id !== id) return undefined
    if (specialties === 'none') form.acceptance_category_id = []
    else {
      if (!form.province_id) return '请先选择归档地区'
      if (!form.acceptance_specification_id) return '请先选择规范名称'
      const { category_id: cate_id, province_id, acceptance_specification_id } = form
      specialities.value = await busy(listSpecialities({ cate_id, province_id, acceptance_specification_id }))
      if (specialties === 'all') form.acceptance_category_id = specialities.value.map(({ id }) => id)
      else {
        if (form.own_company_id !== id) form.acceptance_category_id = []
        isChoosing.value = true
      }
    }
    form.own_company_id = id
    return undefined
  }

  return {
    form, units, catalogue, offer, isLoaded, hasFailed, loadMissing, specifications, specialities, isChoosing, selectUnit,
    describe: (data: ProjectForm['floor'][number]['data']) => describeWork(form, data),

    /** Whether there is a place for them yet. */
    setGeneral(rows: ContactRow[], { unit, job }: ContactPlace) {
      const category = units.value.find(({ id }) => id === Number(unit))?.person_category.find(({ id }) => id === Number(job))
      if (category) category.person = rows
      return Boolean(category)
    },

    /** What the rows of the form can't say. */
    missing: () => (!record && !form.floor.length ? '请添加单位工程' : missingLeader(units.value, form.own_company_id)),

    async send() {
      const project = await sendProject(form)
      for (const { id: unit, person_category: jobs } of units.value) {
        for (const { id: job } of jobs) storage.remove(contactsDraft({ unit, job }))
      }
      return project
    },
  }
}
