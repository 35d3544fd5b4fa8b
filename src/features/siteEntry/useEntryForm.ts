import { computed, onScopeDispose, reactive, ref, shallowRef, watch } from 'vue'
import { p } from '@/common/p'
import { once } from '@/common/timing'
import { removeLocalFiles } from '@/components/upload/localFile'
import { askModal } from '@/kit/feedback'
import { onShow, openPage } from '@/kit/pages'
import { photographCard, recogniseCard, type CardSide } from './cards'
import {
  applyCard, buildSubmitPayload, codeOfRecord, formOfRecord, isUnsent, newEntryForm, placeOfRecord, resumeForm, shownPhotos,
  type EntryRecord,
} from './entryForm'
import { entryIdOf, entryStore, isFromToday, isLastRecordValid, knownIds } from './entryStore'
import { numberOf, readCode, type RcdjPayload } from './siteCode'

const cardNames: Record<CardSide, string> = { front: '身份证', back: '身份证', bank: '银行卡' }

/** A worker's registration for the job of a scanned code, or the change of one that was turned down. */
export function useEntryForm(payload: RcdjPayload) {
  const scanned = readCode(payload)
  const form = reactive(newEntryForm(scanned))
  const edited = shallowRef<EntryRecord>()
  const editId = computed(() => numberOf(edited.value?.id))
  const place = computed(() => (edited.value ? placeOfRecord(scanned.scanParams, edited.value) : scanned.scanParams))
  const code = computed(() => (edited.value ? codeOfRecord(scanned, edited.value) : scanned))

  /** The card that the server is reading now. */
  const reading = ref<CardSide>()

  entryStore.set('scan', payload)

  let isNew = true
  onShow(async () => {
    const isFirst = isNew
    isNew = false
    const handedBack = entryStore.take('edit')?.detail
    if (handedBack) {
      edited.value = handedBack
      Object.assign(form, formOfRecord(handedBack, code.value))
    } else if (isFirst && !await resume()) {
      await openLastRecord()
    }
  })

  /** Photos of a draft that nobody went on with; they go with it, once another takes its place. */
  let abandoned: string[] = []
  watch([form, edited], () => {
    removeLocalFiles(abandoned.splice(0))
    entryStore.set('draft', { form, edited: edited.value, savedAt: Date.now() })
  }, { deep: true })

  /** Asks by name first, as for the last registration: the next worker may be registering with the same phone. */
  async function resume() {
    const draft = entryStore.get('draft')
    if (!draft) return false
    const whose = draft.form.name ? `${draft.form.name}的` : '上次的'
    const text = `${whose}登记信息还没有提交，要继续填写吗？`
    if (isFromToday(draft.savedAt) && await askModal({ text, confirmText: '继续填写', cancelText: '重新填写' })) {
      edited.value = draft.edited
      Object.assign(form, draft.edited ? draft.form : resumeForm(draft.form, scanned))
      return true
    }
    abandoned = shownPhotos(draft.form)
    return false
  }

  async function openLastRecord() {
    const last = entryStore.get('create')
    if (!isLastRecordValid(last)) return
    const text = `${last.name || '上一位工人'}已经用这台手机提交过登记。要查看这份登记，还是登记另一个人？`
    if (!await askModal({ text, confirmText: '查看登记', cancelText: '登记其他人' })) return
    const ids = knownIds({ entry_id: entryIdOf(last), company_id: numberOf(last.company_id) || scanned.scanParams.company_id })
    await openPage('/pages/user/login/sanCodeReg/confirmInfo', { mode: 'view', ...ids })
  }

  const takePhoto = once((side: CardSide) => p.checkPermissions(['CAMERA', 'READ_EXTERNAL_STORAGE'], async () => {
    if (!numberOf(place.value.company_id)) return p.t('缺少公司信息')
    const path = await photographCard()
    if (path) await readCard(side, path)
  }, `拍摄${cardNames[side]}照片`))

  let isOpen = true
  onScopeDispose(() => { isOpen = false })

  /** A photo that didn't get through stays, to be sent again. */
  async function readCard(side: CardSide, path: string) {
    const before = form.photos[side]
    if (before.shown !== path) form.photos[side] = { path: '', shown: path }
    reading.value = side
    const card = await recogniseCard(side, path, numberOf(place.value.company_id))
    reading.value = undefined
    // The draft of a form that was closed meanwhile still holds the photo.
    if (!isOpen) return
    if (card === 'refused') form.photos[side] = isUnsent(before) ? { path: '', shown: '' } : before
    else if (card !== 'lost') applyCard(form, side, card)
    removeLocalFiles([before.shown, path].filter(file => file !== form.photos[side].shown))
  }

  /** That of the bank card only saves typing. */
  function hasPhotos() {
    const { front, back } = form.photos
    if (!front.shown) p.t('请拍摄身份证人像面')
    else if (!back.shown) p.t('请拍摄身份证国徽面')
    else if (isUnsent(front) || isUnsent(back)) p.t('有照片未上传成功，请重试上传后再提交')
    else return true
    return false
  }

  const submit = once(async () => {
    const order = buildSubmitPayload(form, place.value, editId.value)
    const { front, back, bank } = form.photos
    entryStore.set('submit', {
      submit: order,
      display: {
        idFront: front.shown,
        idBack: back.shown,
        bankCard: bank.shown,
        leaderPosition: scanned.leaderPosition,
        gender: order.gender,
        workType: order.work_type,
      },
      scanParams: place.value,
    })
    await openPage('/pages/user/login/sanCodeReg/confirmInfo')
  })

  return {
    code,
    form,
    isEdit: computed(() => editId.value > 0),
    takePhoto,
    /** The photo is still on the phone, and nothing is about to change that. */
    hasFailed: (side: CardSide) => isUnsent(form.photos[side]) && reading.value !== side,
    sendAgain: once((side: CardSide) => readCard(side, form.photos[side].shown)),
    hasPhotos,
    submit,
  }
}
