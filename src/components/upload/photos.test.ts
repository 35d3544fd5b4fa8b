import { expect, it, vi } from 'vitest'
import { askModal, showToast } from '@/kit/feedback'
import { arePhotosSent, followPage, photoIds, type PagePhoto } from './photos'

vi.mock('@/kit/feedback')

const small = { url: '/small/7.jpg', id: 7 }
const whole: PagePhoto = { url: '/files/7.jpg', xfileid: '7' }
const failed = { url: 'saved:/8', id: null }
const old = { url: '/files/1.jpg' }
const other = { url: '/files/2.jpg' }

it.each([
  ['a photo just uploaded, which the page now lists, stands once', [small], [whole], [], [small]],
  ['new ones join, with or without their ids', [], [whole, old], [], [{ ...whole, id: '7' }, { ...old, id: -1 }]],
  ['what the page drops leaves, what it never listed stays', [{ ...old, id: -1 }, failed], [other], [old], [failed, { ...other, id: -1 }]],
  ['what the user took away stays away', [], [old], [old], []],
])('%s', (_, photos, given, before, expected) => {
  expect(followPage(photos, given, before)).toEqual(expected)
})

it('names only the files whose ids are known', () => {
  expect(photoIds([small, failed, { ...old, id: -1 }])).toEqual([7])
})

it('refuses a form that needs all its photos, without asking', async () => {
  expect(await arePhotosSent([small], { needsAll: true })).toBe(true)
  expect(await arePhotosSent([small, { ...failed, status: 'fail' }], { needsAll: true })).toBe(false)
  expect(vi.mocked(showToast).mock.lastCall![0]).toBe('有附件未上传成功，请重试上传后再提交')
  // What is on its way needs no second try.
  expect(await arePhotosSent([{ ...failed, status: 'uploading' }], { needsAll: true })).toBe(false)
  expect(vi.mocked(showToast).mock.lastCall![0]).toBe('附件上传中，请稍候')
  expect(askModal).not.toHaveBeenCalled()
})
