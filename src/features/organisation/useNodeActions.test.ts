/*
 * Moves a person from department 4 to 5 and expects the form to open with the new department. Both
 * ways of belonging to a department are tried: as an entry below it and as its holder.
 */
import { computed, ref, shallowRef } from 'vue'
import { expect, test, vi } from 'vitest'
import { feedback } from '@/kit/feedback'
import { openPage } from '@/kit/pages'
import { settled } from '@/kit/testPage'
import { OrgType, type OrgNode } from './orgNode'
import { useNodeActions } from './useNodeActions'
import type { useOrgTree } from './useOrgTree'

vi.mock('@/common/api', () => ({ api: { orgSelfPersonMove: async () => ({ status: 1000, data: null }) } }))
vi.mock('@/kit/pages', async original => ({ ...await original<object>(), openPage: vi.fn() }))

/**
 * Departments 4 and 5, with the person below the one named; `company(0)` leaves them below
 * neither.
 */
const company = (departmentOfPerson: number): OrgNode[] => [4, 5].map(id => ({
  id, pid: 0, originId: id, name: '部门',
  children: id === departmentOfPerson ? [{ id: 90, originId: 7, pid: id, name: '张伟', isUser: 1 }] : [],
}))

const held = () => company(0).map(node => (node.id === 5 ? { ...node, holder_id: 7, holder_name: '张伟' } : node))

test.each([
  ['stand', company(5)],
  ['hold the department', held()],
])('somebody who has been moved is edited where they now %s', async (_, after) => {
  vi.mocked(openPage).mockClear()
  const list = shallowRef(company(4))
  const tree = {
    tree: computed(() => ({ org_type: OrgType.company, list: list.value })),
    list,
    selected: ref(null),
    // Plays the reload: the tree shows the person's new place only once this has been awaited.
    settled: async () => { list.value = after },
  } as unknown as ReturnType<typeof useOrgTree>
  const { movePerson } = useNodeActions(tree, ref({ type: OrgType.company, projectId: 0 }))

  // Not awaited, since it ends only after the question answered below.
  void movePerson({ node: list.value[0]!.children![0]!, org_type: OrgType.company, project_id: 0 }, list.value[1]!)
  await settled()
  feedback.modals.value.at(-1)!.answer(true)
  await settled()
  // 7 is the person's `originId`, not the 90 of their entry in the tree.
  expect(openPage).toHaveBeenCalledWith(expect.anything(), { query: expect.objectContaining({ id: 7, node_id: 5 }) })
})
