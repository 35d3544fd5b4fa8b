import type { Person } from '../records/people'
import type { State } from '../state'
import type { Places } from './organisation'
import { accounts, type People } from './people'

const { manager, worker, foreman, applicant } = accounts

/** Business codes to scan: the text in each, its name, and what it shows. */
export const codes = {
  siteEntry: { text: 'TANDREL-RC-K7F2Q9', name: '入场登记码', shows: '在登录页或首页扫描，打开入场登记表' },
  entryVideo: { text: 'TANDREL-SP-M4X8T1', name: `${applicant.name}的入场视频码`, shows: `${manager.name}登录后在首页扫描，录制并上传入场视频` },
  teamSignIn: { text: 'TANDREL-QD-H5B3W6', name: `${manager.name}的工人签到码`, shows: `${worker.name}登录后在首页扫描，直接签到` },
  signedTeamSignIn: { text: 'TANDREL-QD-R9D2L7', name: `${foreman.name}的工人签到码`, shows: `${worker.name}登录后在首页扫描，手写签名后签到` },
  invitation: { text: 'TANDREL-YQ-C6N1P8', name: '邀请下载码', shows: '其他类型的业务码，打开服务器指定的页面' },
  outdated: { text: 'TANDREL-RC-00000', name: '已失效的码', shows: '服务器不再接受，并说明原因' },
}

export function seedCodes(state: State, { contractor, housing }: Places, { managerOnSite, foremanOnSite, applicantEntry }: People) {
  const issue = ({ text }: typeof codes.siteEntry, kind: string, value: unknown) =>
    state.add(state.businessCodes, { text, kind, value: JSON.stringify(value) })
  const issueTeamCode = (code: typeof codes.siteEntry, leader: Person, needsSignature: boolean) =>
    issue(code, 'rgqd', { qr_id: state.add(state.teamCodes, { leaderPersonId: leader.id, needsSignature }).id })

  issue(codes.siteEntry, 'rcdj', {
    company_id: contractor.id,
    project_id: housing.id,
    leader_mobile: foreman.phone,
    leader_name: foreman.name,
    leader_position: foremanOnSite.position,
    position_name: '工人',
    wage: '380',
    wage_editable: 0,
    wage_config: [{ name: '钢筋工', id: 1 }, { name: '普工', id: 2 }],
  })
  issue(codes.entryVideo, 'rcsp', applicantEntry.id)
  issueTeamCode(codes.teamSignIn, managerOnSite, false)
  issueTeamCode(codes.signedTeamSignIn, foremanOnSite, true)
  issue(codes.invitation, 'yqxz', {})
}
