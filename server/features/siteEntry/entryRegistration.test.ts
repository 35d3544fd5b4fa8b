// @vitest-environment node
import { expect, test } from 'vitest'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'

test('a registration that is sent again counts once, and no other one takes its place', async () => {
  const standIn = createStandIn()
  const { companies: [company], projects: [project], labourTemplates: [template] } = standIn.state
  const visitor = createCaller(standIn.fetch)
  const facts = {
    name: '韩立冬', mobile: '13911110009', gender: '男', id_number: '320681199002143517', id_card_front_url: '/a.jpg',
    id_card_back_url: '/b.jpg', bank_card_no: '6217001210067318842', bank_name: '中国建设银行', bank_account_name: '韩立冬',
    superior_name: '黄国平', superior_mobile: '13800000010', work_type: '钢筋工', wage: '380', residence: '工地宿舍',
    company_id: company!.id, project_id: project!.id, specialty_id: template!.id, signature: 'data:image/png;base64,AAAA',
  }
  const register = (more = {}) => visitor.post<{ id: number }>('v5/labor-entry/create', { ...facts, ...more })
  const { data: { id } } = await register()
  expect(await register()).toMatchObject({ status: 1000, data: { id } })
  expect(await register({ bank_card_no: '6228480030123456789' })).toMatchObject({ status: 1001 })
  expect(standIn.state.siteEntries.at(-1)).toMatchObject({ id, facts: { bank_card_no: facts.bank_card_no } })
})
