import { expect, it } from 'vitest'
import { approvalPlace, chooseProject, mayEdit, readRights, visibleTrees } from './orgRights'

const user = { is_show_enterprise_org: 1, is_edit_enterprise_org: 1 }
const all = {
  has_project_manage_permission: 1, has_approval_process_config_permission: 1,
  can_view_company_org: 1, can_manage_company_org: 1, can_manage_project_org: 1,
}

it.each([
  // The server's answer, the user record, the trees to choose from, and which of them can be edited.
  ['everything', all, user, [1, 2], [1, 2]],
  ['the company hidden', { ...all, can_view_company_org: 0 }, user, [2], [1, 2]],
  ['nothing to edit', { ...all, can_manage_company_org: 0, can_manage_project_org: 0 }, user, [1, 2], []],
  ['a user who may only look', all, { ...user, is_edit_enterprise_org: 0 }, [1, 2], [2]],
  ['a company hidden from the user', all, { is_edit_enterprise_org: 1 }, [2], [1, 2]],
  ['no answer', undefined, user, [1, 2], []],
  ['no user record', undefined, undefined, [2], []],
] as const)('%s', (_, answer, record, trees, editable) => {
  const rights = readRights(answer, record)
  expect(visibleTrees(rights, record)).toEqual(trees)
  expect(([1, 2] as const).filter(type => mayEdit(type, rights, record))).toEqual(editable)
})

it('keeps what was visible when a later look-up fails or leaves it out', () => {
  const hidden = readRights({ can_view_company_org: 0 }, user)
  expect([undefined, {}].map(answer => readRights(answer, user, hidden).canViewCompanyOrg)).toEqual([false, false])
})

it('chooses the first wanted project that there is', () => {
  const projects = [{ id: 5 }, { id: 7 }]
  expect([[9, '7', 5], [0, undefined], []].map(wanted => chooseProject(projects, wanted))).toEqual([7, 5, 5])
  expect(chooseProject([], [5])).toBe(0)
})

it('leads to the approval settings of the company while no project is chosen', () => {
  expect([approvalPlace(2, 0), approvalPlace(undefined, 7), approvalPlace(1, 7)]).toEqual(Array(3).fill({ category: 1, project_id: '' }))
  expect(approvalPlace(2, 7)).toEqual({ category: 2, project_id: 7 })
})
