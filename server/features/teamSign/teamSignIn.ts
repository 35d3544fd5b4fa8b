import { post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME } from '../../state'
import { companyOf, isEmployed, ownPersons, userOf } from '../account/people'
import { distance, type Point } from '../organisation/organisation'
import { openSignIn, position, signInsOfToday } from '../signIn/attendance'
import { isOfToday, workedMinutes } from '../signIn/shifts'
import { entryObstacle } from '../siteEntry/safetyExams'
import { workDays } from './segments'

declare module '../../state' {
  interface State { teamCodes: TeamCode[] }
}

/** By which a team leader signs workers in. */
export interface TeamCode {
  id: number
  leaderPersonId: number
  needsSignature: boolean
  /** Where the leader has fetched it, and whether it is on their screen now. */
  fetchedAt?: Point
  isShown?: boolean
}

export const teamSignIn: Feature = {
  tables: ['teamCodes'],
  operations: [
    post('v5/team-signed/status', call => {
      const { denial, current, notice, needsSignature } = examine(call)
      return { entry_deny: denial, in_shift: current ? 1 : 0, notice, need_signature: needsSignature ? 1 : 0 }
    }),

    post('v5/team-signed/addpost', call => {
      const { state, params } = call
      const { team, leader, worker, denial, begun, current, notice, needsSignature } = examine(call)
      if (!worker || denial) throw new Refusal(denial)
      if (current) throw new Refusal(notice || '您还没有签退，请先签退')
      const signatureUrl = params.text('signature_url', '')
      if (!isBeside(call, team)) throw new Refusal('您不在工地的签到范围内，请到现场扫码')
      if (needsSignature && !state.files.some(({ url }) => url === signatureUrl)) throw new Refusal('请先手写签名再签到')

      const signed = { leaderPersonId: leader.id, signatureUrl }
      if (begun) Object.assign(begun, signed, { isAutomatic: false })
      else state.add(state.signIns, {
        personId: worker.id,
        projectId: worker.projectId,
        startedAt: state.now().format(TIME),
        startedFrom: position(params),
        workRemark: '',
        ...signed,
      })
      const company = companyOf(state, worker)
      const isElsewhere = company !== companyOf(state, call.person)
      return new Reply({ is_cross_company: isElsewhere ? 1 : 0, belong_company_name: company.name }, { message: '签到成功' })
    }),

    post('v5/team-signed/end', ({ state, user, params }) => {
      const signIn = openSignIn(state, user, params.number('signed_id'), 'team')
      signIn.end = { at: state.now().format(TIME), from: position(params), isTransfer: false, isOutOfRange: false }
      const minutes = workedMinutes(signIn)
      return { work_minutes: minutes, work_days: workDays(minutes) }
    }),
  ],
}

/** What a code says to the worker who has scanned it. */
function examine({ state, user, params }: MemberCall) {
  const team = one(state.teamCodes, params.number('qr_id'))
  const leader = one(state.persons, team.leaderPersonId)
  const worker = ownPersons(state, user).find(person => person.projectId === leader.projectId)
  const open = signInsOfToday(state, user).find(signIn => !signIn.end)
  // On site the app has signed workers in before they could scan.
  const begun = open?.isAutomatic && open.personId === worker?.id && isOfToday(state, open) ? open : undefined
  const current = begun ? undefined : open
  const otherLeader = state.persons.find(({ id }) => id === current?.leaderPersonId && id !== leader.id)
  return {
    team,
    leader,
    worker,
    begun,
    current,
    needsSignature: team.needsSignature,
    denial: !worker ? '您不在该班组所在的项目，不能签到'
      : isEmployed(state, leader) ? entryObstacle(state, worker) : '班组长已离开，请扫新的考勤码',
    notice: otherLeader ? `您还在${userOf(state, otherLeader).name}的班组上班，请先签退` : '',
  }
}

const BESIDE_METRES = 200

/** A photo of the code signs nobody in from afar: they stand on the site, or beside the leader who shows it. */
function isBeside({ state, params }: MemberCall, { leaderPersonId, fetchedAt, isShown }: TeamCode) {
  const here = position(params)
  const project = one(state.projects, one(state.persons, leaderPersonId).projectId)
  return distance(project.position, here) <= project.signRange
    || Boolean(isShown && fetchedAt && distance(fetchedAt, here) <= BESIDE_METRES)
}
