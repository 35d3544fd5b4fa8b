import { readdirSync } from 'node:fs'
import { TIME } from '../records/attendance'
import type { Advert } from '../records/messages'
import type { State } from '../state'
import type { Places } from './organisation'
import type { People } from './people'

export function seedMessages(state: State, { contractor, labour }: Places, people: People) {
  const { administrator, managerInOffice, managerOnSite, workerOnSite, guestInLabour } = people
  const ago = (hours: number) => state.now().subtract(hours, 'hour').format(TIME)

  const notice = { authorId: administrator.id, readBy: [] }
  state.add(state.notices, {
    ...notice,
    companyId: contractor.id,
    title: '安全生产月：隐患整改率须达100%',
    content: '<p>各项目部请于本周五前完成自查，<b>临边防护、配电箱、塔吊</b>三项逐一拍照留存。</p>',
    publishedAt: ago(26),
  })
  state.add(state.notices, {
    ...notice,
    companyId: contractor.id,
    title: '3#、5#楼夜间浇筑安排',
    content: '<p>今晚20:00起浇筑，请木工班、钢筋班各留两人值守。</p>',
    publishedAt: ago(5),
  })
  state.add(state.notices, {
    ...notice,
    companyId: labour.id,
    title: '高温补贴发放通知',
    content: '<p>本月补贴随工资一并发放。</p>',
    publishedAt: ago(50),
  })

  /** Types 33 and 6 open the people approvals and the own sign-in calendar. */
  state.add(state.messages, { personId: managerInOffice.id, type: 33, title: '人员审批', content: '有新的入职申请等待您审批', sendId: 0, sentAt: ago(20) })
  state.add(state.messages, { personId: managerOnSite.id, type: 6, title: '签到提醒', content: '昨日有1人未签退，请核对', sendId: 0, sentAt: ago(9) })
  state.add(state.messages, { personId: workerOnSite.id, type: 6, title: '签到提醒', content: '您今天还没有签到', sendId: 0, sentAt: ago(1) })
  state.add(state.messages, { personId: guestInLabour.id, type: 6, title: '考勤确认', content: '请确认上月考勤', sendId: 0, sentAt: ago(70) })

  for (const file of readdirSync(new URL('../files/adverts', import.meta.url)).sort()) {
    state.add<Advert>(state.adverts, { picture: `/files/adverts/${file}`, title: '', type: 0, url: '', ...clicks[file] })
  }
}

/** What a tap on a known picture opens. */
const clicks: Record<string, Omit<Advert, 'id' | 'picture'>> = {
  'quick-entry.jpg': { title: '快速入职上线', type: 1, url: '/pages/user/quickentry/quickEntry' },
  'safety-month.jpg': { title: '安全生产月', type: 1, url: '/pages/notice/index/index' },
  'stock-taking.jpg': { title: '材料盘点', type: 1, url: '/pages/material/list/list' },
}
