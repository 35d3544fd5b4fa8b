import { expect, test } from 'vitest'
import { mediaIn } from './journal'

test.each([
  ['Pre_shift_audio', {}, 'audio', '/whole'],
  ['Question_pic', { typeid: '6' }, 'audio', '/whole'],
  ['Question_pic', { is_video: 1 }, 'video', '/whole'],
  ['Question_pic', { is_video: '1' }, 'image', '/small'],
] as const)('a file of %s with %o is an %s', (list, marks, type, path) => {
  const [item] = mediaIn({ [list]: [{ id: 1, img_url: '/whole', thumb_url: '/small', ...marks }, { id: 2 }] }, list)
  expect(item).toMatchObject({ type, url: expect.stringMatching(`${path}$`) })
})
