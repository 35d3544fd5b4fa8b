import { expect, test, vi } from 'vitest'
import { m } from '@/common/m'
import { beginJournal, faultIn, partIn, toSend, unsentKinds, type JournalForm } from './journalForm'

vi.mock('@/config', () => ({ BASE_URL: 'https://server', SIGNING_TEXT: '' }))

const photo = { url: '/1.jpg', id: 1, remark: '东侧' }

test.each([['07:59', 1], ['08:00', 0], ['16:00', 3]])('at %s a journal of kind %i begins', (time, kind) => {
  expect(beginJournal(m(`2026-12-16 ${time}`)).logType).toBe(kind)
})

test('text and photos must belong together, and only what is shown counts', () => {
  const form = { ...beginJournal(m('2026-12-16 09:00')), Content: '巡检', problemFiles: [photo], progress_description: ' ' }
  expect(faultIn(form)).toBe('工作内容、完成情况、存在问题中，至少一项需同时填写文字并上传照片或视频')
  expect(faultIn({ ...form, Question: '积水' })).toBe('')
  expect(faultIn({ ...form, logType: 3 })).toBe('请输入进度详细说明')
  expect(faultIn({ ...form, logType: 1, talk_content: '系安全带' })).toBe('请上传班前教育的照片或视频')
})

test('a text that two kinds share is left behind in one of them, and only where it is out of sight', () => {
  const unsent = (form: Partial<JournalForm>) => unsentKinds({ ...beginJournal(), Content: '巡检', ...form }).map(({ name }) => name)
  expect(unsent({ logType: 3 })).toEqual(['日常巡检'])
  expect(unsent({ logType: 1 })).toEqual([])
  expect(unsent({ logType: 1, workContentFiles: [photo] })).toEqual(['日常巡检'])
})

test('only the fields of its kind are sent, under the names of the server', () => {
  const written = { Question: '积水', talk_content: '系安全带', preShiftPic: [photo, { url: 'saved:/2' }] }
  const form = { ...beginJournal(), logType: 1 as const, ProjID: 0, ...written }
  const part = partIn({ building_id: '7', project_id: '5', token: 'x' } as object)
  const sent = toSend(form, part)
  expect(sent).toMatchObject({ type: 1, ProjID: 0, team_node_id: 0, building_id: '7', pre_shift_audio: [] })
  expect(sent).toHaveProperty('pre_shift_pic', [{ xfilesid: 1, content: '东侧' }])
  for (const name of ['Question', 'question_img', 'pre_shift_person_count', 'token']) expect(sent).not.toHaveProperty(name)
  expect(toSend({ ...form, pre_shift_person_count: '0' })).toMatchObject({ pre_shift_person_count: 0 })
})
