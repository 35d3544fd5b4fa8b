import type { Id, Numeric } from '@/common/answers'
import { getImg } from '@/common/pictures'
import type { CardAnswer, CardSide } from './cards'
import { numberOf, parseWage, readList, textOf, type EntryPlace, type ScanParams, type SiteCode } from './siteCode'

const Gender = { man: 1, woman: 2 } as const
export const genders = [{ name: '男', value: Gender.man }, { name: '女', value: Gender.woman }]

export interface CardPhoto {
  /** The server's path; empty until it has read the card. */
  path: string
  /** What is shown: an address, or while the photo hasn't been sent its path on the phone. */
  shown: string
}

/** All that a worker has told so far. */
export interface EntryForm {
  photos: Record<CardSide, CardPhoto>
  name: string
  gender: number
  phone: string
  idNumber: string
  address: string
  emergencyContact: string
  emergencyPhone: string
  registeredAddress: string
  nationality: string
  leaderName: string
  salary: string
  jobType: string
  bankCardNo: string
  bankName: string
  bankAccountName: string
}

/** The registration as the server takes and gives it. */
export interface LabourEntryOrder extends Pick<EntryPlace, 'targets'> {
  specialty_id: number
  company_id: number
  project_id: number
  name: string
  mobile: string
  superior_mobile: string
  superior_org_sys_pos_id: number
  gender: string
  nationality: string
  id_number: string
  registered_address: string
  id_card_front_url: string
  id_card_back_url: string
  bank_card_url: string
  bank_card_no: string
  bank_name: string
  bank_account_name: string
  superior_name: string
  work_type: string
  wage: string
  residence: string
  emergency_contact: string
  emergency_phone: string
  position_name: string
  target_org_node_id: number
  target_team_node_id: number
  target_group_new: number
  /** Of the registration that this one changes. */
  id?: number
}

/** A registration as the server holds it. */
export interface EntryRecord extends Partial<Omit<LabourEntryOrder, 'id' | keyof EntryPlace>>, EntryPlace {
  id?: Id
  position?: string
  approval_status?: Numeric
  approval_started?: Numeric
  approve_reason?: string
  contract_file_url?: string
  rcsp_qr_base64?: string
  rcsp_business_name?: string
  rcsp_random_code?: string
}

export const displayAddress = (path?: string | null) => (path ? getImg(path) : '')

const photoAt = (path?: string): CardPhoto => ({ path: path ?? '', shown: displayAddress(path) })

export const isUnsent = ({ path, shown }: CardPhoto) => shown !== '' && path === ''

/** What a form shows of its cards, some of it perhaps still on the phone. */
export const shownPhotos = ({ photos }: Pick<EntryForm, 'photos'>) => Object.values(photos).map(({ shown }) => shown)

export const newEntryForm = ({ leaderName, wageEditable, maxSalary, workTypes }: SiteCode): EntryForm => ({
  photos: { front: photoAt(), back: photoAt(), bank: photoAt() },
  name: '',
  gender: Gender.man,
  phone: '',
  idNumber: '',
  address: '',
  emergencyContact: '',
  emergencyPhone: '',
  registeredAddress: '',
  nationality: '',
  leaderName,
  salary: wageEditable ? '' : maxSalary,
  jobType: workTypes[0] ?? '',
  bankCardNo: '',
  bankName: '',
  bankAccountName: '',
})

const genderOf = (text?: string) => (text === '女' ? Gender.woman : Gender.man)

/** Takes over what the server has read from a card. What the card doesn't settle stays as the worker typed it. */
export function applyCard(form: EntryForm, side: CardSide, card: CardAnswer) {
  const { cropped_url, original_url } = card
  const path = side === 'bank' ? original_url || cropped_url : cropped_url || original_url
  form.photos[side] = { path: path ?? '', shown: displayAddress(cropped_url || original_url) }

  if (side === 'front') {
    // What an earlier photo has filled in, blurred or of somebody else's card, goes with it.
    if ([form.name, ''].includes(form.bankAccountName)) form.bankAccountName = card.name || form.bankAccountName
    if ([form.registeredAddress, ''].includes(form.address)) form.address = card.address || form.address
    form.name = card.name || form.name
    if (card.gender) form.gender = genderOf(card.gender)
    form.idNumber = card.id_number || form.idNumber
    form.nationality = card.nationality || card.nation || form.nationality
    form.registeredAddress = card.address || form.registeredAddress
  }
  if (side === 'bank') {
    form.bankCardNo = card.bank_card_no || form.bankCardNo
    form.bankName = card.bank_name || form.bankName
    form.bankAccountName ||= form.name
  }
}

/** What was typed before the app closed; the job is that of the code scanned now. */
export function resumeForm(kept: EntryForm, code: SiteCode): EntryForm {
  const { leaderName, salary, jobType } = newEntryForm(code)
  return {
    ...kept,
    leaderName,
    salary: code.wageEditable ? kept.salary : salary,
    jobType: code.workTypes.includes(kept.jobType) ? kept.jobType : jobType,
  }
}

/** A registration that was turned down, for its worker to mend. */
export function formOfRecord(record: EntryRecord, code: SiteCode): EntryForm {
  const fresh = newEntryForm(code)
  return {
    photos: {
      front: photoAt(record.id_card_front_url),
      back: photoAt(record.id_card_back_url),
      bank: photoAt(record.bank_card_url),
    },
    name: record.name ?? '',
    gender: genderOf(record.gender),
    phone: record.mobile ?? '',
    idNumber: record.id_number ?? '',
    address: record.residence ?? '',
    emergencyContact: record.emergency_contact ?? '',
    emergencyPhone: record.emergency_phone ?? '',
    registeredAddress: record.registered_address ?? '',
    nationality: record.nationality ?? '',
    leaderName: record.superior_name || fresh.leaderName,
    salary: parseWage(record.wage) || fresh.salary,
    jobType: code.workTypes.find(name => name === textOf(record.work_type)) ?? '',
    bankCardNo: record.bank_card_no ?? '',
    bankName: record.bank_name ?? '',
    bankAccountName: record.bank_account_name ?? '',
  }
}

/** The code scanned last on this phone may be for another job than the one of a record. */
const isSameJob = (scanned: ScanParams, record: EntryRecord) => (['company_id', 'project_id', 'specialty_id'] as const)
  .every(name => numberOf(record[name] ?? scanned[name]) === numberOf(scanned[name]))

/** What may be chosen for a record: where the code doesn't tell, its trade and its wage stay. */
export function codeOfRecord(code: SiteCode, record: EntryRecord): SiteCode {
  if (code.workTypes.length && isSameJob(code.scanParams, record)) return code
  const own = textOf(record.work_type)
  return { ...code, wageEditable: false, maxSalary: parseWage(record.wage), workTypes: own ? [own] : [] }
}

/** Where the worker of a record belongs. For another job than the code's the team is the record's own, or none. */
export function placeOfRecord(scanned: ScanParams, record: EntryRecord): ScanParams {
  const { target_org_node_id, target_team_node_id, target_group_new, targets } = isSameJob(scanned, record) ? scanned : record
  return {
    ...scanned,
    specialty_id: record.specialty_id ?? scanned.specialty_id,
    company_id: record.company_id ?? scanned.company_id,
    project_id: record.project_id ?? scanned.project_id,
    contract_template_id: record.contract_template_id ?? scanned.contract_template_id,
    leader_mobile: record.superior_mobile || scanned.leader_mobile,
    org_sys_pos_id: record.superior_org_sys_pos_id ?? scanned.org_sys_pos_id,
    position_name: record.position_name || record.position || scanned.position_name,
    target_org_node_id,
    target_team_node_id,
    target_group_new,
    targets,
  }
}

/** The teams as they are sent; one that names neither a group nor a class is left out. */
function scanTargetsPayload({ targets }: EntryPlace) {
  const sent = readList(targets).filter(target => typeof target === 'object' && target !== null).map(target => ({
    team_node_id: numberOf(target.team_node_id),
    org_node_id: numberOf(target.org_node_id),
    group_new: numberOf(target.group_new),
    class_id: numberOf(target.class_id),
    group_name: textOf(target.group_name),
  })).filter(({ org_node_id, group_new, class_id }) => org_node_id || group_new || class_id)
  return sent.length ? { targets: sent } : {}
}

export function buildSubmitPayload(form: EntryForm, place: ScanParams, editId: number): LabourEntryOrder {
  return {
    specialty_id: numberOf(place.specialty_id),
    company_id: numberOf(place.company_id),
    project_id: numberOf(place.project_id),
    name: textOf(form.name),
    mobile: textOf(form.phone),
    superior_mobile: textOf(place.leader_mobile),
    superior_org_sys_pos_id: numberOf(place.org_sys_pos_id),
    gender: form.gender === Gender.woman ? '女' : '男',
    nationality: textOf(form.nationality),
    id_number: textOf(form.idNumber),
    registered_address: textOf(form.registeredAddress),
    id_card_front_url: form.photos.front.path,
    id_card_back_url: form.photos.back.path,
    bank_card_url: form.photos.bank.path,
    bank_card_no: textOf(form.bankCardNo),
    bank_name: textOf(form.bankName),
    bank_account_name: textOf(form.bankAccountName),
    superior_name: textOf(form.leaderName),
    work_type: form.jobType,
    wage: textOf(form.salary),
    residence: textOf(form.address),
    emergency_contact: textOf(form.emergencyContact),
    emergency_phone: textOf(form.emergencyPhone),
    position_name: textOf(place.position_name),
    target_org_node_id: numberOf(place.target_org_node_id),
    target_team_node_id: numberOf(place.target_team_node_id),
    target_group_new: numberOf(place.target_group_new),
    ...scanTargetsPayload(place),
    ...(editId > 0 && { id: editId }),
  }
}
