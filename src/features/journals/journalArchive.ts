import type { Numeric } from '@/common/answers'
import { api } from '@/common/api'
import { isOwn } from '@/features/account/userRecord'
import { openPage } from '@/kit/pages'
import type { Archive } from './archive'
import { kindName } from './kinds'

interface JournalRow {
  ID: number
  proname: string
  LogTime: string
  Content?: string | null
  type: Numeric
}

export const journalArchive: Archive<JournalRow> = {
  word: '日志',
  thisMonth: api.workloggetcurrentmonth,
  thisYear: api.workloggetcurrentyear,
  earlierYears: api.workloggetpreviouyear,
  year: api.workloggetyearmonth,
  month: api.workloggetmonthlist,
  toEntry: ({ ID, proname, LogTime, Content, type }) =>
    ({ id: ID, project: proname, time: LogTime, text: Content || '无工作内容', kind: kindName(type) }),
  // Only one's own of these days can still be changed.
  open: (id, { userid, month }) =>
    openPage('/pages/journal/detail/detail', { id, swiperCurrent: !month && isOwn({ userid }) ? 0 : 1 }),
  monthPage: '/pages/journal/monthList',
  yearPage: '/pages/journal/yearList',
}
