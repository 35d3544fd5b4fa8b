/*
 * Checks on a small menu how the approvals entry is taken out of the organisation, which entries
 * are ticked at first, and how a tick on one of the two changes the other. Each case builds its
 * own menu, because the promotion changes the tree that it is given.
 */
import { expect, it } from 'vitest'
import { getCheckedIds, handleApprovalSettingLinkage, promoteApprovalSettingNode, type PermissionMenuNode } from './permissions'

/**
 * A number makes a leaf with that tick. A list makes a group that is marked as checked itself, so
 * the cases also show that a group's own mark doesn't count.
 */
const entry = (ID: number, Name: string, below: PermissionMenuNode[] | 0 | 1): PermissionMenuNode =>
  typeof below === 'number' ? { ID, Name, is_checked: below } : { ID, Name, is_checked: 1, children: below }

/** With the rights to see the organisation, to edit it and to configure approvals. */
const menu = (sees: 0 | 1, edits: 0 | 1, configures: 0 | 1) => [
  entry(-1, '人员', [
    entry(5, '组织架构', [entry(6, '查看', sees), entry(7, '审批流程配置', configures), entry(8, '编辑', edits)]),
    entry(9, '考勤', 0),
  ]),
]

it('puts the configuration of approvals beside the organisation', () => {
  const rights = menu(0, 0, 0)
  expect(promoteApprovalSettingNode(rights)).toEqual({ organisation: 5, approvalSetting: 7 })
  expect(rights[0]!.children!.map(({ ID }) => ID)).toEqual([5, 7, 9])
  expect(rights[0]!.children![0]!.children!.map(({ ID }) => ID)).toEqual([6, 8])
  // Not below the organisation any more.
  expect(promoteApprovalSettingNode(rights)).toBeUndefined()
})

// In the second row 5 comes last because it is appended after the leaves, and it is ticked
// although 8 isn't.
it.each([
  ['the rights of single entries alone', menu(1, 0, 0), [6]],
  ['the whole organisation for whoever configures approvals', menu(1, 0, 1), [6, 7, 5]],
])('ticks %s', (_, rights, ids) => {
  const link = promoteApprovalSettingNode(rights)
  expect(getCheckedIds(rights, link)).toEqual(ids)
})

it('ticks the organisation with the configuration of approvals, and clears this with the organisation', () => {
  const link = { organisation: 5, approvalSetting: 7 }
  // The key '5' stands for keys that come as text: they are compared as numbers.
  const linked = ([[7, true], [7, false], [5, true], [5, false], ['5', false], [6, false]] as const)
    .map(([key, isTicked]) => handleApprovalSettingLinkage(link, key, isTicked))
  const cleared = { key: 7, isTicked: false }
  expect(linked).toEqual([{ key: 5, isTicked: true }, undefined, undefined, cleared, cleared, undefined])
  expect(handleApprovalSettingLinkage(undefined, 7, true)).toBeUndefined()
})
