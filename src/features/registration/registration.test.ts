/*
 * Checks the two tree helpers with numbers and names that clash.
 */
import { expect, it } from 'vitest'
import { getLeaf, mapPreviewTree } from './company'

// Key 3 is reached twice and 土建 names two keys, hence two ids but one name.
it('collects the leaves of what is ticked, ids and names each once', () => {
  const leaf = { key: 3, label: '土建' }
  expect(getLeaf([{ key: 1, label: '房建', children: [leaf, { key: 4, label: '土建' }] }, leaf]))
    .toEqual({ ids: [3, 4], names: ['土建'] })
})

it('keeps departments and positions of the same number apart', () => {
  expect(mapPreviewTree([{ id: 1, name: '部门', children: [{ id: 1, name: '经理', is_position: 1 }] }]))
    .toMatchObject([{ id: 'n_1', children: [{ id: 'p_1' }] }])
})
