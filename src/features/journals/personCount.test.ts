import { reactive } from 'vue'
import { expect, test, vi } from 'vitest'
import { beginJournal } from './journalForm'
import { countLine, readLine, withLine, type CountedPhoto } from './personCount'
import { usePersonCount } from './usePersonCount'

vi.mock('@/config', () => ({ BASE_URL: 'https://server', SIGNING_TEXT: '' }))

const photo = (count: number | string, countOrder: number, enabled = true): CountedPhoto => ({ id: countOrder, enabled, count, countOrder })

test('the last line of the text names who is on the photos', () => {
  const photos = [photo(3, 1), photo('5', 2), photo('', 3), photo(9, 4, false)]
  expect(countLine(photos, 'add')).toBe('人员统计：3人+5人=共8人')
  expect(countLine(photos, 'latest')).toBe('人员统计：共5人（不累加，取最后一次）')
  expect(countLine([photo(3, 2), photo(5, 1)], 'latest')).toBe('人员统计：共3人（不累加，取最后一次）')
  expect(countLine([photo(4, 1)], 'latest')).toBe('人员统计：共4人')
  expect(countLine([photo(3.5, 1), photo(-1, 2)], 'add')).toBe('')
})

test.each([
  ['绑扎钢筋', '', '人员统计：共3人', '绑扎钢筋\n人员统计：共3人'],
  ['绑扎钢筋\n人员统计：共3人\n', '人员统计：共3人', '人员统计：共4人', '绑扎钢筋\n人员统计：共4人'],
  ['绑扎钢筋 \u3000\n人员统计：共3人', '人员统计：共3人', '', '绑扎钢筋'],
  ['人员统计：共3人二层梁板', '人员统计：共3人', '人员统计：共3人', '二层梁板\n人员统计：共3人'],
  ['绑扎\n人员统计：共3人 二层\n明天继续', '人员统计：共3人', '人员统计：共4人', '绑扎\n二层\n明天继续\n人员统计：共4人'],
  ['人员统计：共3个人', '人员统计：共3人', '人员统计：共4人', '人员统计：共3个人\n人员统计：共4人'],
])('the line takes the place of the earlier one, unless somebody has rewritten that: %j', (text, earlier, line, after) => {
  expect(withLine(text, earlier, line)).toBe(after)
})

test.each([
  ['绑扎\n人员统计：2人+3人=共5人', 2, [2, 3]],
  ['人员统计：共5人 ', 1, [5]],
  ['人员统计：2人+3人=共6人', 2, undefined],
  ['人员统计：2人+3人=共5人', 3, undefined],
  ['人员统计：共5人\n明天继续', 1, undefined],
])('a stored text tells the counts again when they fit its photos: %j', (text, photos, counts) => {
  expect(readLine(text, photos)?.counts).toEqual(counts)
})

test('a photo that comes up late is asked about after the one whose heads are just being typed', () => {
  const [late, early] = [{ id: 1, url: '/1.jpg' }, { id: 2, url: '/2.jpg' }]
  const form = reactive({ ...beginJournal(), logType: 0 as const, workContentFiles: [late, early] })
  const { asked, ask, settle, line } = usePersonCount(form)
  for (const photo of [early, late]) ask(photo)
  expect(asked.value).toMatchObject({ id: 2, number: 2 })
  settle(2, 5)
  expect(asked.value).toMatchObject({ id: 1 })
  expect(line.value).toBe('人员统计：共5人')
})
