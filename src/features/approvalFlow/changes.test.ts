import { expect, test } from 'vitest'
import { changesIn } from './changes'

const photo = (name: string, signature: number) => [`https://files/${name}.jpg?signature=${signature}`]

test.each([
  [{ 费用金额: '46.50元', 项目: '云栖苑' }, { 费用金额: '4650.00元', 项目: '云栖苑' }, ['费用金额：46.50元，现为4650.00元']],
  [{ 数量: '5.0', 备注: undefined, 图片: [] }, { 数量: 5, 备注: '' }, []],
  [{ 备注: '急用' }, { 原因: '补料' }, ['备注：急用，现为无', '原因：无，现为补料']],
  [{ 内容: '明天停电'.repeat(12) }, { 内容: '后天停电'.repeat(12) }, ['内容已修改']],
  [{ 图片: photo('a', 1), 发票: photo('b', 1) }, { 图片: photo('a', 2), 发票: photo('c', 2) }, ['发票已修改']],
])('of %j, now %j, an approver is told %j', (shown, now, told) => {
  expect(changesIn(shown, now)).toEqual(told)
})
