import { get, type Feature } from '../../feature'
import { TIME, type State } from '../../state'
import { companyOf, userOf, type Person } from '../account/people'

declare module '../../state' {
  interface State {
    notices: Notice[]
    messages: Message[]
  }
}

/** What a company publishes to all its people. */
interface Notice {
  id: number
  companyId: number
  authorId: number
  title: string
  /** HTML. */
  content: string
  publishedAt: string
  /** Ids of users. */
  readBy: number[]
}

/** An event that concerns one person in one of their places. */
interface Message {
  id: number
  personId: number
  /** Decides which page the message opens. */
  type: number
  title: string
  content: string
  /** The record that the message is about. */
  sendId: number
  sentAt: string
  readAt?: string
}

export const messages: Feature = {
  tables: ['notices', 'messages'],

  seed(state, { contractor, labour, administrator, managerInOffice, managerOnSite, workerOnSite, guestInLabour }) {
    const notice = { authorId: administrator.id, readBy: [] }
    state.add(state.notices, {
      ...notice,
      companyId: contractor.id,
      title: '安全生产月：隐患整改率须达100%',
      content: '<p>各项目部请于本周五前完成自查，<b>临边防护、配电箱、塔吊</b>三项逐一拍照留存。</p>',
      publishedAt: state.ago(26, 'hour'),
    })
    state.add(state.notices, {
      ...notice,
      companyId: contractor.id,
      title: '3#、5#楼夜间浇筑安排',
      content: '<p>今晚20:00起浇筑，请木工班、钢筋班各留两人值守。</p>',
      publishedAt: state.ago(5, 'hour'),
    })
    state.add(state.notices, {
      ...notice,
      companyId: labour.id,
      title: '高温补贴发放通知',
      content: '<p>本月补贴随工资一并发放。</p>',
      publishedAt: state.ago(50, 'hour'),
    })

    const send = ({ id: personId }: Person, type: number, title: string, content: string, sentAt: string) =>
      state.add(state.messages, { personId, type, title, content, sendId: 0, sentAt })
    // Types 33 and 6 open the people approvals and the own sign-in calendar.
    send(managerInOffice, 33, '人员审批', '有新的入职申请等待您审批', state.ago(20, 'hour'))
    send(managerOnSite, 6, '签到提醒', '昨日有1人未签退，请核对', state.ago(9, 'hour'))
    send(workerOnSite, 6, '签到提醒', '您今天还没有签到', state.ago(1, 'hour'))
    send(guestInLabour, 6, '考勤确认', '请确认上月考勤', state.ago(70, 'hour'))
  },

  operations: [
    get('v5/message/getnum', ({ state, person }) => {
      const notice = unreadNotices(state, person).length
      const message = unreadMessages(state, person).length
      return { notice, message, total: notice + message }
    }),
  ],
}

export const sendMessage = (state: State, personId: number, message: Pick<Message, 'type' | 'title' | 'content' | 'sendId'>) =>
  state.add(state.messages, { personId, ...message, sentAt: state.now().format(TIME) })

export const unreadNotices = (state: State, person: Person) =>
  state.notices.filter(notice =>
    notice.companyId === companyOf(state, person).id && !notice.readBy.includes(userOf(state, person).id))

export const unreadMessages = (state: State, person: Person) =>
  state.messages.filter(message => message.personId === person.id && !message.readAt)
