// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
const manager = () => standIn.as(accounts.manager.phone)
const worker = () => standIn.as(accounts.worker.phone)
const idOf = ({ phone }: { phone: string }) => standIn.state.users.find(user => user.phone === phone)!.id

test('a professional category is kept per person, by themselves or their manager', async () => {
  // Specification 2 belongs to category 1 and to province 310000 alone, which the last check
  // relies on.
  const save = { province_id: 310000, project_category_id: 1, acceptance_specification_id: 2, project_engineer_specialty_id: [20, 21] }
  const [path, store] = ['v2/app/user/userEngineerSpecialty', 'v2/app/user/userEngineerSpecialtyStore']
  expect(await manager().post(store, { ...save, user_id: idOf(accounts.worker) })).toMatchObject({ status: 1000 })
  // Without a `user_id` the worker reads their own settings, which the manager has just saved.
  expect(await worker().post(path)).toMatchObject({ data: { province_name: '上海市', acceptance_specification_id: 2, specialty: [20, 21] } })
  // The save went to the worker, so the manager's own category is still unset.
  expect((await manager().post(path)).data).toBeNull()

  expect(await worker().post(path, { user_id: idOf(accounts.manager) })).toMatchObject({ status: 1001 })
  // Only the province differs from the save that worked, and there specification 2 isn't on offer.
  expect(await worker().post(store, { ...save, province_id: 320000 })).toEqual({ status: 1001, message: '请选择地区、工程类别和规范' })
})
