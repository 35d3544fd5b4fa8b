import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { openPage } from '@/kit/pages'
import type { Archive } from './archive'

export interface ReportRow {
  id: number
  proname: string
  time: string
  content?: string | null
}

export const reportArchive: Archive<ReportRow> = {
  word: '报告',
  thisMonth: api.reportgetcurrentmonth,
  thisYear: api.reportgetcurrentyear,
  earlierYears: api.reportgetpreviouyear,
  year: api.reportgetyearmonth,
  month: api.reportgetmonthlist,
  toEntry: ({ id, proname, time, content }) => ({ id, project: proname, time, text: content || '无报告内容' }),
  open: id => openPage('/pages/report/detail/detail', { id }),
  monthPage: '/pages/report/monthList',
  yearPage: '/pages/report/yearList',
}

interface StaffGroup {
  Name: string
  user_data?: { ID: number; Name: string }[] | null
}

export const listStaff = async () =>
  (settingsOf(await api.workloglist<{ user_data: StaffGroup[] }>()).user_data ?? []).map(({ Name, user_data }) =>
    ({ name: Name, people: user_data ?? [] }))
