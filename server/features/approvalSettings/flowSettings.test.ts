// @vitest-environment node
import { beforeEach, expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

const standIn = createStandIn()
beforeEach(() => standIn.reset())

interface TemplateNode {
  id: number
  try_flowid: number
  share_name: string
  children: TemplateNode[]
}
interface Preview {
  try_flowid: number
  list: { mark: number; share_name?: string; u_list: { name: string }[] }[]
}

const wayOf = (node: TemplateNode): TemplateNode[] => [node, ...node.children.flatMap(wayOf)]

/** Sets the flows of leave, as the settings do. */
async function openSettings(place: object = {}) {
  const caller = standIn.as(accounts.administrator.phone)
  const { data: user } = await caller.get<{ identities_id: number }>('user/getinfo')
  const named = { category: 1, identities_id: user.identities_id, division_id: 0, project_id: 0, type: 1, staff_type: 1, ...place }
  return {
    ...caller,
    named,
    async columns() {
      const { data } = await caller.get<TemplateNode[]>('v5/org-temp-firm/process', named)
      return data.map(wayOf)
    },
    async status() {
      return (await caller.get<{ status: number }>('v5/org-temp-firm/process-status', named)).data.status
    },
  }
}

/** Who approves a leave of so many days. */
async function approversFor(day: number) {
  const caller = standIn.as(accounts.worker.phone)
  const { data: user } = await caller.get<Record<string, number>>('user/getinfo')
  const { data } = await caller.post<Preview>('v5/org-try-flow/approver', {
    type: 1, day, staff_type: user.staff_type, category: user.category, division_id: user.division_id,
    identities_id: user.org_identities_id, project_id: user.project_id, person_id: user.org_self_person_id,
  })
  return data.list.filter(({ mark }) => mark === 2).map(({ share_name, u_list }) => `${share_name}:${u_list.map(({ name }) => name)}`)
}

test('a change of a flow counts for requests once it is published', async () => {
  const settings = await openSettings()
  expect([await approversFor(3), await approversFor(3.5)]).toEqual([['直属领导:黄国平'], ['直属领导:黄国平', '部门经理:周敏']])

  const [short, long] = await settings.columns()
  expect(short!.map(({ share_name }) => share_name)).toEqual(['请假天数小于等于3天', '普通员工', '直属领导', undefined])
  await settings.post('v5/org-try-node/define', { ...settings.named, id: short![0]!.id, symbol: '&', value1: 0, value2: 5, priority: 1 })
  const after = { try_flowid: short![0]!.try_flowid, pid: short![2]!.id }
  await settings.post('v5/org-try-node/insert', { ...after, name: '考勤员', staff_type: 0 })
  const added = (await settings.columns())[0]![3]!
  await settings.post('v5/org-try-staff/save', {
    try_flowid: after.try_flowid, try_nodeid: added.id, approver_type: 2, user_id: standIn.state.users[0]!.personId,
  })
  await settings.post('v5/org-try-node/up-down', { id: added.id, type: 1 })
  expect([await settings.status(), await approversFor(3.5)]).toEqual([2, ['直属领导:黄国平', '部门经理:周敏']])

  await settings.post('v5/org-try-flow/submit', { try_flowid: [short, long].map(column => column![0]!.try_flowid) })
  expect([await settings.status(), await approversFor(3.5)]).toEqual([1, ['考勤员:陈志远', '直属领导:黄国平']])
})

test('a department follows flows of its own from when they are published until they are deleted', async () => {
  const { nodeId } = standIn.state.seats.find(({ position }) => position === '钢筋工')!
  const project_id = standIn.state.nodes.find(({ id }) => id === nodeId)!.projectId
  const settings = await openSettings({ category: 2, project_id, division_id: nodeId })
  expect(await settings.columns()).toEqual([])

  await settings.post('v5/org-temp-firm/initial', settings.named)
  const [short, long] = await settings.columns()
  await settings.post('v5/org-try-node/destroy', { id: long![3]!.id })
  expect(await approversFor(9)).toHaveLength(2)
  await settings.post('v5/org-try-flow/submit', { try_flowid: [short, long].map(column => column![0]!.try_flowid) })
  expect(await approversFor(9)).toHaveLength(1)
  await settings.post('v5/org-temp-firm/destroy', settings.named)
  expect(await approversFor(9)).toHaveLength(2)
})
