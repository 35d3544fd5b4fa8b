// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

/**
 * All tests share this one server and the tests below switch identities, which is stored with the
 * user as well as the session. Each test therefore starts from a reset; without it a later test
 * would find the manager or guest where an earlier one had left them.
 */
const standIn = createStandIn()
beforeEach(() => standIn.reset())

interface IdentityCompany {
  id: number
  default_id: number
  project: { project_id: number; default_id: number; is_msg: number; departments: { person_id: number } }[]
}

type Menu = { child: { ImgName: string }[] }[]
/**
 * Flattens the groups, so a test can ask for a menu item without knowing the group it stands in.
 */
const codes = (menu: Menu) => menu.flatMap(group => group.child.map(item => item.ImgName))

type Caller = ReturnType<typeof standIn.as>
/**
 * Hands on the data alone. Tests that expect a refusal call the operation directly, because they
 * need the status.
 */
const companiesOf = async (caller: Caller) => (await caller.post<IdentityCompany[]>('v5/user/identities')).data
const recordOf = async (caller: Caller) => (await caller.get<{ app_menu: Menu }>('user/getinfo')).data

/** What the picker sends for the company-level entry of a company. */
function inOffice({ id, project }: IdentityCompany) {
  // The entry with project_id 0 has to exist, or reading its departments throws. The three values
  // returned must describe the same person, since the server compares id and project_id with the
  // person it finds.
  const entry = project.find(({ project_id }) => project_id === 0)!
  return { id, project_id: 0, person_id: entry.departments.person_id }
}

test('switching the identity changes menu, record and what counts as current', async () => {
  // The manager starts on site, which is why category is 2 and the site menu is there before the
  // switch.
  const manager = standIn.as(accounts.manager.phone)
  const [company] = await companiesOf(manager)
  const onSite = await recordOf(manager)
  expect(onSite).toMatchObject({ category: 2, labor_entry_pending: 0, dname: '云栖苑项目部', org_identities_id: company!.id })
  expect(codes(onSite.app_menu)).toContain('gongrenqiandao')

  // The switch answers with the new menu itself; below, the same menu has to turn up in the
  // record.
  const { data: menu } = await manager.post<Menu>('v2/app/user/upUserIdentitiesDefaultId', inOffice(company!))
  expect(codes(menu)).not.toContain('gongrenqiandao')
  expect(await recordOf(manager)).toMatchObject({ category: 1, project_id: 0, dname: '工程部', app_menu: menu })
  const [after] = await companiesOf(manager)
  // Comparing the whole list with [0] proves both that the office has become current and that the
  // project has ceased to be.
  expect(after!.project.filter(({ default_id }) => default_id).map(({ project_id }) => project_id)).toEqual([0])
})

test('whoever changes the place on one device goes on working where they were on the other', async () => {
  // Both sessions exist before the switch. It changes the calling session and the place for later
  // logins, so the browser keeps its site.
  const [phone, browser] = [standIn.as(accounts.manager.phone), standIn.as(accounts.manager.phone)]
  const [company] = await companiesOf(phone)
  await phone.post('v2/app/user/upUserIdentitiesDefaultId', inOffice(company!))
  expect([await recordOf(phone), await recordOf(browser)]).toMatchObject([{ dname: '工程部' }, { dname: '云栖苑项目部' }])
})

test('nobody can take the place of another', async () => {
  const [company] = await companiesOf(standIn.as(accounts.manager.phone))
  const worker = standIn.as(accounts.worker.phone)
  // The ids agree with each other but belong to the manager, so the refusal comes from the
  // ownership of the person.
  expect(await worker.post('v2/app/user/upUserIdentitiesDefaultId', inOffice(company!))).toMatchObject({ status: 1001 })
  expect(await worker.get('user/getinfo', { org_identities_id: company!.id })).toMatchObject({ status: 1001 })
})

test('counts belong to the identity, and a mark shows where else something waits', async () => {
  const guest = standIn.as(accounts.guest.phone)
  const [labour, contractor] = await companiesOf(guest)
  // Each pair is default_id and is_msg: the labour company is not current but has something
  // unread, the contractor is the reverse. The two notices counted next leave its is_msg at 0,
  // because that mark looks at messages only.
  expect([labour, contractor].map(company => [company!.default_id, company!.project[0]!.is_msg])).toEqual([[0, 1], [1, 0]])

  expect(await guest.get('v5/message/getnum')).toMatchObject({ data: { notice: 2, message: 0, total: 2 } })
  await guest.post('v2/app/user/upUserIdentitiesDefaultId', inOffice(labour!))
  expect(await guest.get('v5/message/getnum')).toMatchObject({ data: { notice: 0, message: 1, total: 1 } })
})

test('who approves in a project decides about its newcomers, in the company about all', async () => {
  const manager = standIn.as(accounts.manager.phone)
  expect(await manager.post('v5/approval/count')).toMatchObject({ data: { user_count: 1, dayoff_count: 1, notice_count: 2, count: 19 } })
  const [company] = await companiesOf(manager)
  // Moving to the office raises the newcomers from 1 to 2, while the total falls from 19 to 6.
  await manager.post('v2/app/user/upUserIdentitiesDefaultId', inOffice(company!))
  expect(await manager.post('v5/approval/count')).toMatchObject({ data: { user_count: 2, count: 6 } })
  expect(await standIn.as(accounts.worker.phone).post('v5/approval/count')).toMatchObject({ data: { count: 0 } })
})

test('whoever has no company gets a record that says so, and nothing of any company', async () => {
  const stranger = standIn.as(accounts.stranger.phone)
  expect(await recordOf(stranger)).toMatchObject({ has_company: 0, app_menu: [] })
  // Unlike the record, the message count needs a place to count for, so it is refused.
  expect(await stranger.get('v5/message/getnum')).toMatchObject({ status: 1001 })
})
