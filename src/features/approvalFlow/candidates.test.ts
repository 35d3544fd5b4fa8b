import { expect, it } from 'vitest'
import { storage } from '@/kit/storage'
import { candidateQuery } from './candidates'

const site = { category: '2', identities_id: 8, project_id: 30, person_id: 9 }

it.each([
  ['the current identity', { id: 11, try_nodeid: 0, try_flowid: 0 }, {}, [7, 11, 1, 5, 0, 6]],
  ['numbers of the node itself', { id: 11, try_nodeid: 12, try_flowid: 70 }, { projectId: 30 }, [70, 12, 1, 5, 0, 6]],
  ['the place of the form', { id: 11 }, { personInfo: site }, [7, 11, '2', 8, 30, 9]],
  ['the project of the form', { id: 11 }, { personInfo: { ...site, project_id: '' }, projectId: 31 }, [7, 11, '2', 8, 31, 9]],
  ['a node without a number', {}, {}, undefined],
])('asks for candidates with %s', (_, node, facts, expected) => {
  storage.set('info', { category: 1, org_identities_id: 5, org_self_person_id: 6, project_id: 99 })
  const query = candidateQuery({ mark: 2, ...node }, { tryFlowid: 7, ...facts } as never)
  const { try_flowid, try_nodeid, category, identities_id, project_id, person_id } = query ?? {}
  expect(query && [try_flowid, try_nodeid, category, identities_id, project_id, person_id]).toEqual(expected)
})
