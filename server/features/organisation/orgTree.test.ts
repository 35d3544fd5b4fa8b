// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
// The tests dismiss people and delete departments, so each starts from fresh data.
beforeEach(() => standIn.reset())

/**
 * Nodes and people come in one shape: `holder_id` is there only on a node with a leader,
 * `org_self_person_id` only on a person.
 */
interface TreeNode {
  id: number
  pid: number
  name: string
  person_num?: number
  holder_id?: number
  org_self_person_id?: number
  children?: TreeNode[]
}

/** Works in the organisation as the app does. */
async function open({ phone }: { phone: string }, isOnSite = false) {
  const caller = standIn.as(phone)
  const { data: user } = await caller.get<Record<string, number>>('user/getinfo')
  const named = { identities_id: user.identities_id, template_id: user.template_id }
  const { data: [project] } = await caller.post<[{ id: number; project_id: number }]>('v5/org-project-node/project', named)
  // The server tells the two trees apart by whether `project_id` is sent at all, so it is left out
  // for the company's tree.
  const place = { ...named, ...(isOnSite && { project_id: project.project_id }) }
  const org_type = isOnSite ? 2 : 1

  /** The nodes of a name, anywhere in the tree as it is now. */
  async function find(name: string) {
    const { data } = await caller.get<{ list: TreeNode[] }>('v5/org-template-node/tree', place)
    // Flattens the tree, each node before its children, so that people are found by name just like
    // departments.
    const all = (nodes: TreeNode[] = []): TreeNode[] => nodes.flatMap(node => [node, ...all(node.children)])
    return all(data?.list).filter(node => node.name === name)
  }
  return {
    caller, user, place, project,
    // For names that must be there: a missing one fails with its name. Tests that expect somebody
    // to be gone use `find`, which gives an empty list.
    async node(name: string) {
      const [node] = await find(name)
      if (!node) throw new Error(`${name} isn't in the tree`)
      return node
    },
    find,
    // `params` comes last, so a test can replace `org_type` or any other field sent along.
    send: (path: string, params: object) => caller.post(`v5/${path}`, { ...named, org_type, ...params }),
  }
}

test('names a company by its organisation, a project by its own, and people by their place in the company', async () => {
  const { caller, user, place, project, node, send } = await open(accounts.administrator)
  // `org_identities_id` is the caller's own identity, which doesn't name the company.
  expect(await caller.get('v5/org-template-node/tree', { ...place, identities_id: user.org_identities_id })).toMatchObject({ status: 1001 })
  const steelCrew = await (await open(accounts.administrator, true)).node('钢筋班')
  const team = { org_type: 2, pid: steelCrew.id, name: '一组', node_type: 1 }
  // The same team is refused with the project's own number and accepted with the number of its
  // organisation.
  expect(await send('org-self-node/node-add', { ...team, org_pm_project_id: project.project_id })).toMatchObject({ status: 1001 })
  expect(await send('org-self-node/node-add', { ...team, org_pm_project_id: project.id })).toMatchObject({ status: 1000 })
  const worker = await node(accounts.worker.name)
  // `id` of a person in the tree belongs to their seat in a department; only `org_self_person_id`
  // names the person to be dismissed.
  expect(await send('org-self-person/dismiss', { id: worker.id, is_confirm: 0 })).toMatchObject({ status: 1001 })
  expect(await send('org-self-person/dismiss', { id: worker.org_self_person_id, is_confirm: 0 })).toMatchObject({ status: 1000 })
})

test('lets nobody change what they have no right to, whatever their app offers', async () => {
  const office = await open(accounts.administrator)
  // The administrator looks the department up, so the others send a valid id and only their rights
  // can stop them.
  const finance = await office.node('财务部')
  for (const account of [accounts.manager, accounts.worker]) {
    const { send } = await open(account, true)
    expect(await send('org-self-node/del', { org_type: 1, id: finance.id, delete_members: 1 }))
      .toMatchObject({ status: 1001, message: '您没有编辑企业组织架构的权限' })
  }
  const site = await open(accounts.manager, true)
  const crew = await site.node('木工班')
  expect(await site.send('org-self-node/up-down', { id: crew.id, is_user: 0, type: 1 })).toMatchObject({ status: 1000 })
  // The manager has just moved the same crew, so it is the worker's lack of rights that refuses
  // this.
  expect(await (await open(accounts.worker, true)).send('org-self-node/up-down', { id: crew.id, is_user: 0, type: 2 }))
    .toMatchObject({ message: '您没有编辑项目组织架构的权限' })
})

test('whoever waits for an approval is dismissed at the second confirmation, from the whole company', async () => {
  const { node, find, send } = await open(accounts.administrator, true)
  const { org_self_person_id: id } = await node(accounts.applicant.name)
  // Counted beforehand, to see at the end that exactly one person is missing from the project.
  const before = (await node('云栖苑项目部')).person_num!
  const question = await send('org-self-person/dismiss', { id, is_confirm: 0 })
  expect(question).toMatchObject({ message: expect.stringContaining(accounts.applicant.name), data: { is_confirm: 1 } })
  // The question alone has changed nothing: the applicant still stands in the tree.
  expect(await find(accounts.applicant.name)).toHaveLength(1)
  expect(await send('org-self-person/dismiss', { id, is_confirm: 1 })).toMatchObject({ status: 1000, data: null })
  expect(await find(accounts.applicant.name)).toEqual([])
  expect((await node('云栖苑项目部')).person_num).toBe(before - 1)
})

test('people of a deleted department move up, or go where they stand nowhere else', async () => {
  const { node, find, send } = await open(accounts.administrator)
  const [top, finance] = [await node('上海澄垣建设工程有限公司'), await node('财务部')]
  // `dissolve` refuses the only top node, whatever is below it.
  expect(await send('org-self-node/del', { id: top.id, delete_members: 0 })).toMatchObject({ message: '当前节点是唯一根节点，无法删除' })
  // With `delete_members` 0 the people stay: 罗志强 moves to the top node, while the post 会计 goes
  // with its department.
  await send('org-self-node/del', { id: finance.id, delete_members: 0 })
  expect((await find('罗志强')).map(({ pid }) => pid)).toEqual([top.id])
  expect(await find('会计')).toEqual([])

  // The second half needs the finance department back, so the data is reset and the ids are read
  // again.
  standIn.reset()
  const again = await open(accounts.administrator)
  await again.send('org-self-node/del', { id: (await again.node('财务部')).id, delete_members: 1 })
  expect(await again.find('罗志强')).toEqual([])
  // 许文静 also has a seat in 人力行政部, so she loses only the one in the deleted department.
  expect((await again.find('许文静')).map(({ pid }) => pid)).toEqual([(await again.node('人力行政部')).id])
})

test('a department stays while somebody in it is dismissed with it', async () => {
  const { node, find, send } = await open(accounts.administrator)
  const [top, finance, supplies] = [await node('上海澄垣建设工程有限公司'), await node('财务部'), await node('材料设备部')]
  // Both departments are to be deleted, but only finance has somebody among those dismissed.
  const choice = { id: top.id, dismiss_person_ids: [finance.holder_id], delete_node_ids: [finance.id, supplies.id], is_confirm: 0 }
  // Finance is kept and reported by its id, while 材料设备部 is dissolved in the same call.
  expect(await send('org-self-node/edit-items', choice)).toMatchObject({ data: { is_confirm: 0, kept_dept_ids: [finance.id] } })
  expect((await node('财务部')).holder_id).toBeUndefined()
  expect(await find('材料设备部')).toEqual([])
})

test('nodes and people change places, levels and departments', async () => {
  const { node, send } = await open(accounts.administrator)
  const names = async (name: string) => (await node(name)).children?.map(child => child.name)
  const [engineering, finance] = [await node('工程部'), await node('财务部')]
  await send('org-self-node/up-down', { id: finance.id, is_user: 0, type: 1 })
  expect(await names('上海澄垣建设工程有限公司')).toEqual(['总经办', '财务部', '工程部', '人力行政部', '材料设备部'])
  // Type 2 moves 工程部 below the sibling just before it, which is 财务部 since the swap, and behind the
  // posts there.
  await send('org-self-node/up-down-grade', { id: engineering.id, is_user: 0, type: 2 })
  expect(await names('财务部')).toEqual(['会计', '出纳', '工程部'])
  // Type 1 brings it back right behind 财务部, its parent until then, and not to the end of the
  // level.
  await send('org-self-node/up-down-grade', { id: engineering.id, is_user: 0, type: 1 })
  expect(await names('上海澄垣建设工程有限公司')).toEqual(['总经办', '财务部', '工程部', '人力行政部', '材料设备部'])
  const { org_self_person_id: id } = await node(accounts.worker.name)
  await send('org-self-person/move', { id, node_id: finance.id })
  // People come before the nodes below a department, so the worker stands first although he came
  // last.
  expect(await names('财务部')).toEqual([accounts.worker.name, '会计', '出纳'])
})
