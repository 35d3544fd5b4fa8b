import { expect, it } from 'vitest'
import { missingIn, newArchive, toRecord, withNextNumbers, type ArchiveItem } from './archives'

const photos = [{ id: 7, url: 'a' }, { id: 8, url: 'b' }]
const item = (facts: Partial<ArchiveItem> = {}): ArchiveItem => ({
  ID: 1, SubTypeName: '钢筋', FileNameBase: 'GJ-', FileNameNO: '001', proposedNO: '001', NeedPhotoNum: 2,
  isTicked: true, date: '2026-12-01', photographer: '周敏', photos, ...facts,
})

it.each<[ArchiveItem[], string | undefined]>([
  [[item()], undefined],
  [[item({ isTicked: false })], '至少选择一个验收类型并将信息填写完整'],
  [[item(), item({ FileNameNO: '', date: '' })], '请填写钢筋资料编号'],
  [[item({ photos: [...photos, ...photos] })], '钢筋需要上传2张图片'],
  [[item({ photographer: '' })], '请填写钢筋拍摄人'],
  [[item({ date: '' })], '请选择钢筋验收时间'],
  [[item({ NeedPhotoNum: 0, photos: [], photographer: '' }), item({ isTicked: false, FileNameNO: '' })], undefined],
])('names the first thing that is missing', (items, missing) => {
  expect(missingIn(items)).toBe(missing)
})

it('sends all items of the chosen type as lists beside each other', () => {
  const items = [item(), item({ ID: 2, NeedPhotoNum: 0, photos: [], photographer: '', date: '', isTicked: false })]
  expect(toRecord(5, '云栖苑', { ...newArchive(), typeId: 3, items: { 3: items, 4: [item({ ID: 9 })] } })).toMatchObject({
    subtypeid: [1, 2], acceptance_time: ['2026-12-01', ''], photousername: ['周敏', null], xfileids: ['7,8', ''], is_check: [1, 0],
  })
})

it('gives no number to two documents, but keeps what somebody has typed', () => {
  const items = [item(), item({ ID: 2, FileNameNO: 'A-7' }), item({ ID: 3 })]
  const next = [item({ FileNameNO: '002' }), item({ ID: 2, FileNameNO: '002' })]
  expect(withNextNumbers(items, next).map(({ FileNameNO }) => FileNameNO)).toEqual(['002', 'A-7', ''])
})
