import { accounts } from '../../accounts'
import { publicPost, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME, type State } from '../../state'
import { storeFile } from '../account/files'
import { companyOf, isEmployed, isInView, mainSeat, userOf, type Person } from '../account/people'
import { sendMessage } from '../notices/messages'
import { mayUse } from '../organisation/menu'
import { codes, issueCode, newCodeText } from './businessCodes'
import type { EntryFacts } from './entryFacts'

declare module '../../state' {
  interface State { siteEntries: SiteEntry[] }
}

/** What a newcomer still waits for: 1 the safety exam, 2 the approval, 4 the review by an administrator, 0 nothing. */
type PendingStep = 0 | 1 | 2 | 4

export interface SiteEntry {
  id: number
  personId: number
  companyId: number
  pending: PendingStep
  registeredAt: string
  facts: Partial<EntryFacts>
  /** Path of the signed contract. */
  contract?: string
  /** Why the newcomer was turned down. */
  refusal?: string
  /** Path of the entry video. */
  video?: string
}

export const siteEntry: Feature = {
  tables: ['siteEntries'],

  seed(state, { examinee, applicant, newcomer }) {
    for (const [person, pending] of [[examinee, 1], [applicant, 2], [newcomer, 4]] as const) {
      const { id } = addEntry(state, person, pending, {
        ...knownFacts(state, person),
        specialty_id: state.labourTemplates.find(({ projectId }) => projectId === person.projectId)?.id,
        work_type: '普工',
        wage: '360',
        superior_name: accounts.foreman.name,
        superior_mobile: accounts.foreman.phone,
        residence: '上海市嘉定区胜辛路工地宿舍',
        bank_name: '中国农业银行',
        bank_card_no: '6228480030123456789',
        bank_account_name: userOf(state, person).name,
      })
      issueCode(state, person === applicant ? codes.entryVideo.text : newCodeText('SP'), 'rcsp', id)
    }
  },

  operations: [
    publicPost('v5/labor-entry/upload-video', async ({ state, params }) => {
      const entry = one(state.siteEntries, params.number('id'))
      if (entry.companyId !== params.number('company_id')) throw new Refusal('该人员不在您的公司登记入场')
      entry.video = (await storeFile(state, params.file('video'))).url
    }),
  ],
}

export const isUndecided = ({ pending }: SiteEntry) => pending === 2 || pending === 4
export const isTakenOn = ({ pending, refusal }: SiteEntry) => !pending && refusal === undefined

export const mayDecide = (state: State, approver: Person, newcomer: Person) =>
  mayUse(state, approver, 'ruchuguanli') && isInView(state, approver, newcomer)

/** The type of the message that opens a newcomer's registration. */
export const ENTRY = 61

/** Somebody waits at the gate for whoever may decide first. */
export function tellDeciders(state: State, { id: sendId, personId, facts }: SiteEntry) {
  const newcomer = one(state.persons, personId)
  for (const approver of state.persons.filter(person => isEmployed(state, person) && mayDecide(state, person, newcomer))) {
    sendMessage(state, approver.id, { type: ENTRY, title: '人员审批', content: `${facts.name}的入职申请`, sendId })
  }
}

export function addEntry(state: State, person: Person, pending: PendingStep, facts = knownFacts(state, person)) {
  return state.add<SiteEntry>(state.siteEntries, {
    id: state.secretId(),
    personId: person.id,
    companyId: companyOf(state, person).id,
    pending,
    registeredAt: state.now().format(TIME),
    facts,
  })
}

function knownFacts(state: State, person: Person): Partial<EntryFacts> {
  const { name, phone, sex, idNumber } = userOf(state, person)
  const { position } = mainSeat(state, person)
  return { name, mobile: phone, gender: ['男', '女'][sex] ?? '', id_number: idNumber, position_name: position, project_id: person.projectId }
}

export const entryOf = (state: State, person: Person) => state.siteEntries.find(entry => entry.personId === person.id)

/** Whoever is turned down belongs to the company no more. */
export function decideEntry(state: State, entry: SiteEntry, isApproved: boolean, reason = '') {
  entry.pending = 0
  if (isApproved) return
  entry.refusal = reason
  const { identityId } = one(state.persons, entry.personId)
  state.persons = state.persons.filter(({ id }) => id !== entry.personId)
  state.seats = state.seats.filter(({ personId }) => personId !== entry.personId)
  state.identities = state.identities.filter(({ id }) => id !== identityId || state.persons.some(person => person.identityId === id))
}
