import { randomBytes } from 'node:crypto'
import { accounts } from '../../accounts'
import { publicPost, type Feature } from '../../feature'
import { Refusal } from '../../refusal'
import { TIME, type State } from '../../state'
import { mainSeat, type Person } from '../account/people'

declare module '../../state' {
  interface State { businessCodes: BusinessCode[] }
}

/** A code to scan. The app sends its text to the server to learn what it stands for. */
interface BusinessCode {
  id: number
  text: string
  /** `rcdj` registers for a site, `rcsp` takes the video of somebody who has, `rgqd` signs in with a team. */
  kind: string
  value: string
  /** When it stops being valid; never, where there is none. */
  endsAt?: string
}

/** Business codes to scan: the text in each, its name, and what it shows. */
export const codes = {
  siteEntry: { text: 'TANDREL-RC-K7F2Q9', name: '入场登记码', shows: '在登录页或首页扫描，打开入场登记表' },
  entryVideo: { text: 'TANDREL-SP-M4X8T1', name: `${accounts.applicant.name}的入场视频码`, shows: `${accounts.manager.name}登录后在首页扫描，录制并上传入场视频` },
  teamSignIn: { text: 'TANDREL-QD-H5B3W6', name: `${accounts.manager.name}的工人签到码`, shows: `${accounts.worker.name}登录后在首页扫描，直接签到` },
  signedTeamSignIn: { text: 'TANDREL-QD-R9D2L7', name: `${accounts.foreman.name}的工人签到码`, shows: `${accounts.worker.name}登录后在首页扫描，手写签名后签到` },
  invitation: { text: 'TANDREL-YQ-C6N1P8', name: '邀请下载码', shows: '其他类型的业务码，打开服务器指定的页面' },
  outdated: { text: 'TANDREL-RC-00000', name: '已失效的码', shows: '服务器不再接受，并说明原因' },
}

/** Where a scanned code leads. A team's code leads nowhere: only the home page knows how to sign in with it. */
const targets: Record<string, object> = {
  rcdj: { api_url: '/pages/user/login/sanCodeReg/sanCodeReg', param_name: 'data' },
  rcsp: { target_path: '/api/v5/labor-entry/upload-video' },
  yqxz: { target_path: '/pages/share/share' },
}

export const businessCodes: Feature = {
  tables: ['businessCodes'],

  seed(state, { contractor, housing, steelCrew, managerOnSite, foremanOnSite }) {
    const issueTeamCode = (code: typeof codes.siteEntry, leader: Person, needsSignature: boolean) =>
      issueCode(state, code.text, 'rgqd', { qr_id: state.add(state.teamCodes, { leaderPersonId: leader.id, needsSignature }).id })

    issueCode(state, codes.siteEntry.text, 'rcdj', {
      company_id: contractor.id,
      project_id: housing.id,
      specialty_id: state.labourTemplates.find(({ projectId }) => projectId === housing.id)!.id,
      leader_mobile: accounts.foreman.phone,
      leader_name: accounts.foreman.name,
      leader_position: mainSeat(state, foremanOnSite).position,
      position_name: '工人',
      wage: '380',
      wage_editable: 0,
      wage_config: [{ name: '钢筋工', id: 1 }, { name: '普工', id: 2 }],
      target_org_node_id: steelCrew.id,
    })
    issueTeamCode(codes.teamSignIn, managerOnSite, false)
    issueTeamCode(codes.signedTeamSignIn, foremanOnSite, true)
    issueCode(state, codes.invitation.text, 'yqxz', {})
  },

  operations: [
    publicPost('v5/qr-business/resolve', ({ state, params }) => {
      const code = state.businessCodes.find(({ text }) => text === params.text('content'))
      if (!code || (code.endsAt && code.endsAt < state.now().format(TIME))) throw new Refusal('二维码无效或已过期')
      return { abbreviation: code.kind, param_value: code.value, ...targets[code.kind] }
    }),
  ],
}

/** Whoever guesses a code gets what it stands for, such as somebody's registration. */
export const newCodeText = (kind: 'QD' | 'RC' | 'SP') => `TANDREL-${kind}-${randomBytes(10).toString('hex').toUpperCase()}`

export const issueCode = (state: State, text: string, kind: string, value: unknown, endsAt?: string) =>
  state.add(state.businessCodes, { text, kind, value: JSON.stringify(value), endsAt })

/** The code of one kind that stands for a record, by its number or by a field that holds it. */
export const codeFor = (state: State, kind: string, id: number, field?: string) =>
  state.businessCodes.find(code => code.kind === kind && code.value === JSON.stringify(field ? { [field]: id } : id))
