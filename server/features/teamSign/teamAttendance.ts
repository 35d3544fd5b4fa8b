import dayjs from 'dayjs'
import encodeQR from 'qr'
import { download, post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, TIME, type State } from '../../state'
import { companyOf, isEmployed, isInView, mainSeat, nameOf, seatsOf, userOf, type Person } from '../account/people'
import { projectsOf, upwards } from '../organisation/organisation'
import { may } from '../organisation/rights'
import { position, type SignIn } from '../signIn/attendance'
import { dayOf, isAtWork } from '../signIn/shifts'
import { codeFor, issueCode, newCodeText } from '../siteEntry/businessCodes'
import { describeSegment, segmentsOf, sumOfDays, workDaysIn } from './segments'

declare module './teamSignIn' {
  interface TeamCode {
    /** Workers are signed in as soon as they open the app on site. */
    signsByItself?: boolean
  }
}

/** What leaders do with the code by which their crews sign in, and what everybody reads of the hours. */
export const teamAttendance: Feature = {
  operations: [
    post('v5/team-signed/qr-generate', call => {
      const { state } = call
      const team = ownCode(call)
      team.fetchedAt = position(call.params)
      const earlier = codeFor(state, 'rgqd', team.id, 'qr_id')
      if (earlier && call.params.has('refresh')) state.businessCodes.splice(state.businessCodes.indexOf(earlier), 1)
      const { text } = codeFor(state, 'rgqd', team.id, 'qr_id')
        ?? issueCode(state, newCodeText('QD'), 'rgqd', { qr_id: team.id })
      return {
        qr_base64: encodeQR(text, 'data-url', { scale: 8 }),
        business_name: `${nameOf(state, call.person.id)}的考勤码`,
        ...settings(team),
      }
    }),
    post('v5/team-signed/qr-signature', call => {
      const team = ownCode(call)
      team.needsSignature = call.params.number('need_signature') === 1
      return settings(team)
    }),
    post('v5/team-signed/qr-auto-sign', call => {
      const team = ownCode(call)
      team.signsByItself = call.params.number('auto_sign') === 1
      return settings(team)
    }),
    post('v5/team-signed/qr-presence', call => { ownCode(call).isShown = call.params.number('online') === 1 }),

    post('v5/team-signed/list', call => ({
      open: openIn(call).map(segment => {
        const worker = one(call.state.persons, segment.personId)
        return {
          signed_id: segment.id,
          worker_user_id: userOf(call.state, worker).id,
          name: nameOf(call.state, worker.id),
          position: mainSeat(call.state, worker).position,
          siged_time: segment.startedAt,
        }
      }),
    })),

    post('v5/team-signed/batch-end', call => {
      const { state, params } = call
      const from = position(params)
      const ends = JSON.parse(params.text('end_times', '{}')) as Record<string, string>
      const overrides = JSON.parse(params.text('seg_overrides', '{}')) as Record<string, { siged_time: string; end_time: string }>
      const open = openIn(call)
      const failed: number[] = []
      const ids = params.numbers('signed_ids')
      for (const id of ids) {
        const segment = open.find(segment => segment.id === id)
        if (segment) end(segment, ends[id] ?? overrides[id]?.end_time ?? state.now().format(TIME), from)
        else failed.push(id)
      }
      for (const [id, times] of Object.entries(overrides)) {
        const segment = state.signIns.find(segment => segment.id === Number(id))
        if (!segment || !mayCorrect(call, segment)) continue
        segment.startedAt = times.siged_time
        end(segment, times.end_time, segment.end?.from ?? from)
      }
      return new Reply({ count: ids.length - failed.length, failed_signed_ids: failed }, { message: '已保存' })
    }),

    post('v5/team-signed/detail', call => {
      const { worker, places, period, segments } = sheetOf(call)
      const { state } = call
      const dayWith = (segment: SignIn) => places.flatMap(place => segmentsOf(state, place, dayOf(segment)))
      return {
        header: {
          title: `${nameOf(state, worker.id)} ${dayjs(period).format(period.length > 7 ? 'YYYY年M月D日' : 'YYYY年M月')}考勤表`,
          period_work_days: String(workDaysIn(segments)),
        },
        rows: segments.map(segment => describeSegment(state, segment, dayWith(segment), mayCorrect(call, segment))),
      }
    }),

    post('v5/team-signed/correct', call => {
      const { state, params } = call
      if (!params.text('reason', '').trim()) throw new Refusal('请填写校正原因')
      const changes = params.list<Correction>('segments').map(change => {
        const segment = one(state.signIns, Number(change.signed_id))
        if (!mayCorrect(call, segment)) throw new Refusal('您不能校正该记录')
        const day = change.siged_date || dayOf(segment)
        const startedAt = `${day} ${change.siged_time}:00`
        const at = change.end_time && dayjs(`${day} ${change.end_time}:00`).add(Number(change.end_next_day), 'day').format(TIME)
        const minutes = at ? dayjs(at).diff(startedAt, 'minute') : 1
        if (minutes <= 0) throw new Refusal('签退时间必须晚于签到时间')
        if (minutes > 1440) throw new Refusal('单段时长不能超过 24 小时')
        return { segment, startedAt, at }
      })
      for (const { segment, startedAt, at } of changes) {
        segment.startedAt = startedAt
        if (at) end(segment, at, segment.end?.from ?? segment.startedFrom)
        else delete segment.end
      }
      const [{ segment }] = changes as [typeof changes[0]]
      const day = segmentsOf(state, one(state.persons, segment.personId), dayOf(segment))
      return { day_work_days: String(workDaysIn(day)) }
    }),

    post('v5/team-signed/attendance', call => {
      const { people, period, isOwn } = viewOf(call)
      const { state, person } = call
      const rows = people.map(worker => {
        const segments = segmentsOf(state, worker, period)
        return {
          worker_user_id: userOf(state, worker).id,
          name: nameOf(state, worker.id),
          work_type_name: mainSeat(state, worker).position,
          in_shift: segments.some(({ end }) => !end) ? 1 : 0,
          work_days: String(workDaysIn(segments)),
          attend_days: new Set(segments.map(dayOf)).size,
          can_correct: segments.some(segment => mayCorrect(call, segment)) ? 1 : 0,
        }
      }).filter(row => row.attend_days || !isOwn)
      const month = people.flatMap(worker => segmentsOf(state, worker, period.slice(0, 7)))
      const signed = rows.filter(({ attend_days }) => attend_days).length
      // Whoever has signed in without a leader's code isn't missing, nor whoever began last night.
      const isToday = period === state.now().format('YYYY-MM-DD')
      const own = state.signIns.filter(shift =>
        shift.personId === person.id && (shift.startedAt.startsWith(period) || (isToday && isAtWork(state, shift))))
      return {
        summary: {
          sign_count: signed,
          person_count: signed,
          attend_days: rows[0]?.attend_days ?? 0,
          total_work_days: String(sumOfDays(rows.map(({ work_days }) => Number(work_days)))),
          today_status: !own.length ? '未签到' : own.some(({ end }) => !end) ? '在岗中' : '已签退',
        },
        list: rows,
        can_correct: rows.some(({ can_correct }) => can_correct) ? 1 : 0,
        node_options: nodesFor(state, person, placeIn(call)).map(({ id, parentId, name }) => {
          const line = [...upwards(state, id)].reverse()
          return { node_id: id, pid: parentId, name, path: line.map(({ name }) => name).join('/'), level: line.length }
        }),
        calendar_days: [...new Set(month.map(dayOf))],
      }
    }),

    download('v5/team-signed/export', async call => {
      const { params, state } = call
      const period = params.text('date')
      const isOfOne = params.text('type', '') === 'detail'
      const segments = isOfOne ? sheetOf(call).segments : viewOf(call).people.flatMap(worker => segmentsOf(state, worker, period))
      return sheetFile(`考勤${period}`, [
        ['姓名', '日期', '签到', '签退', '时长', '折合工日'],
        ...segments.map(segment => {
          const { date, siged_time, end_time, minutes_text } = describeSegment(state, segment, [segment], false)
          const worker = one(state.persons, segment.personId)
          return [nameOf(state, worker.id), date, siged_time, end_time, minutes_text, workDaysIn([segment])]
        }),
      ])
    }),

    post('v5/team-signed/my-list', ({ state, person, params }) => {
      const own = segmentsOf(state, person, '').reverse()
      const [page, size] = [params.number('page', 1), params.number('pagesize', 50)]
      return {
        list: own.slice((page - 1) * size, page * size).map(segment => {
          const { date, in_shift, project_name, siged_time, end_time, is_next_day } = describeSegment(state, segment, [segment], false)
          const leader = one(state.persons, segment.leaderPersonId!)
          return {
            date,
            in_shift,
            work_days: String(workDaysIn([segment])),
            project_name,
            team_name: `${nameOf(state, leader.id)}班组`,
            siged_time,
            end_time,
            is_next_day,
            work_type_name: mainSeat(state, person).position,
          }
        }),
        month_total_work_days: String(workDaysIn(segmentsOf(state, person, state.now().format('YYYY-MM')))),
        page,
        total: own.length,
      }
    }),
  ],
}

interface Correction {
  signed_id: number
  siged_date?: string
  siged_time: string
  end_time: string
  end_next_day: number
}

function ownCode({ state, person }: MemberCall) {
  if (!person.projectId) throw new Refusal('请切换到项目身份后再生成考勤码')
  return state.teamCodes.find(({ leaderPersonId }) => leaderPersonId === person.id)
    ?? state.add(state.teamCodes, { leaderPersonId: person.id, needsSignature: false })
}

const settings = ({ needsSignature, signsByItself }: { needsSignature: boolean; signsByItself?: boolean }) =>
  ({ need_signature: needsSignature ? 1 : 0, auto_sign: signsByItself ? 1 : 0 })

const openIn = ({ state, person }: MemberCall) => state.signIns.filter(({ leaderPersonId, end }) => leaderPersonId === person.id && !end)

function end(segment: SignIn, at: string, from: SignIn['startedFrom']) {
  segment.end = { isTransfer: false, isOutOfRange: false, ...segment.end, at, from }
}

/** The leader whose code was scanned, and whoever manages the project. */
function mayCorrect({ state, person }: MemberCall, segment: SignIn) {
  const worker = one(state.persons, segment.personId)
  return segment.leaderPersonId === person.id || (may(state, person, 'editProjects') && isInView(state, person, worker))
}

/** The project whose people are asked for, or 0 for the company's own. */
function placeIn({ state, person, params }: MemberCall) {
  if (person.projectId) return person.projectId
  const projectId = params.number('project_id', 0)
  return projectId && one(projectsOf(state, companyOf(state, person)), projectId).id
}

const nodesFor = (state: State, person: Person, projectId: number) =>
  state.nodes.filter(node => node.companyId === companyOf(state, person).id && node.projectId === projectId && node.nodeType === 1)

function viewOf(call: MemberCall) {
  const { state, person, params } = call
  const period = params.text('date')
  const isOwn = params.text('scope') === 'mine'
  if (isOwn) return { people: [person], period, isOwn }
  const nodeId = params.number('node_id', 0)
  const projectId = placeIn(call)
  const mayViewAll = may(state, person, 'viewCompany')
  const people = state.persons.filter(worker => worker.projectId === projectId
    && isEmployed(state, worker)
    && companyOf(state, worker) === companyOf(state, person)
    && (mayViewAll || state.signIns.some(({ personId, leaderPersonId }) => personId === worker.id && leaderPersonId === person.id))
    && (!nodeId || seatsOf(state, worker).some(seat => [...upwards(state, seat.nodeId)].some(({ id }) => id === nodeId)))
    && (state.signIns.some(({ personId, leaderPersonId }) => personId === worker.id && leaderPersonId) || worker.role === 36))
  return { people, period, isOwn }
}

function sheetOf(call: MemberCall) {
  const { state, person, params } = call
  const period = params.text('date')
  const userId = params.number('worker_user_id', userOf(state, person).id)
  const places = state.persons.filter(worker =>
    userOf(state, worker).id === userId && companyOf(state, worker) === companyOf(state, person))
  // Who corrects times in the company names no place.
  const here = person.projectId || params.has('scope_type') ? places.filter(({ projectId }) => projectId === placeIn(call)) : []
  const shown = here.length ? here : places
  const [worker] = shown
  if (!worker) throw new Refusal('成员不存在')
  const isOwn = userOf(state, worker) === userOf(state, person)
  const leads = shown.some(place => segmentsOf(state, place, '').some(({ leaderPersonId }) => leaderPersonId === person.id))
  if (!isOwn && !leads && !may(state, person, 'viewCompany')) throw new Refusal('您无权查看该成员的考勤')
  return { worker, places: shown, period, segments: shown.flatMap(place => segmentsOf(state, place, period)) }
}
