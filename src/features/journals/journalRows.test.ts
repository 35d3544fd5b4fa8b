import { expect, test } from 'vitest'
import { summaryOf } from './journalRows'

const LogTime = '2026-03-15 07:00:00'

test.each([
  [{ type: 1, Content: '浇筑', pre_shift_person_count: 0 }, '浇筑 核对人数 0人'],
  [{ type: '1', Content: '', pre_shift_person_count: '' }, '班前教育'],
  [{ type: 2, acceptance_record: '', acceptance_status: '3' }, '验收不合格需整改'],
  [{ type: 3, construction_progress_name: '二层', progress_description: '八成' }, '二层 八成'],
  [{ type: 0, Content: null }, '无工作内容'],
])('%o says in short: %s', (row, summary) => expect(summaryOf({ ...row, LogTime })).toBe(summary))
