import dayjs from 'dayjs'
import { Refusal } from './refusal'
import type { SignIn, SignInReport } from './records/attendance'
import type { BlacklistEntry } from './records/blacklist'
import type { BusinessCode, TeamCode } from './records/businessCodes'
import type { Feedback } from './records/feedback'
import type { StoredFile } from './records/files'
import type { Advert, Message, Notice } from './records/messages'
import type { AttendanceScheme, Company, OrgNode, Project } from './records/organisation'
import type { Identity, Person, Reinstatement, Session, User } from './records/people'
import type { ExamAttempt, SiteEntry } from './records/siteEntry'
import type { SmsCode } from './records/smsCodes'

/** Everything that the company's server knows: tables of records. What can be worked out from them is never stored. */
export class State {
  users: User[] = []
  sessions: Session[] = []
  smsCodes: SmsCode[] = []
  companies: Company[] = []
  projects: Project[] = []
  nodes: OrgNode[] = []
  schemes: AttendanceScheme[] = []
  identities: Identity[] = []
  persons: Person[] = []
  reinstatements: Reinstatement[] = []
  siteEntries: SiteEntry[] = []
  examAttempts: ExamAttempt[] = []
  signIns: SignIn[] = []
  signInReports: SignInReport[] = []
  businessCodes: BusinessCode[] = []
  teamCodes: TeamCode[] = []
  notices: Notice[] = []
  messages: Message[] = []
  adverts: Advert[] = []
  feedback: Feedback[] = []
  blacklist: BlacklistEntry[] = []
  files: StoredFile[] = []
  newestVersion = { code: 407, name: '4.0.7', info: '', downloadUrl: '' }

  constructor(private readonly clock: () => Date) {}

  now() {
    return dayjs(this.clock())
  }

  private lastId = 1000

  /** One sequence serves all tables, so that an id of the wrong kind finds nothing. */
  newId() {
    return ++this.lastId
  }

  add<Row extends { id: number }>(table: Row[], row: Omit<Row, 'id'>) {
    const added = { id: this.newId(), ...row } as Row
    table.push(added)
    return added
  }
}

export function one<Row extends { id: number }>(table: Row[], id: number) {
  const row = table.find(row => row.id === id)
  if (!row) throw new Refusal('记录不存在')
  return row
}
