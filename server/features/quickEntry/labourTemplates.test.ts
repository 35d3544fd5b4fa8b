// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

// Covers the check shared by the changing requests, using one deletion for each of three tables.
test('only whoever takes workers on changes the terms for them', async () => {
  const standIn = createStandIn()
  const { labourTemplates: [template], labourWorkTypes: [type], labourClients: [client] } = standIn.state
  for (const [path, { id }] of [['specialty', template!], ['work-type', type!], ['company-info', client!]] as const) {
    const remove = ({ phone }: typeof accounts.worker) => standIn.as(phone).post(`v5/labor-${path}/del`, { id })
    // The worker has to come first: the refusal, 1001, leaves the record in place, so the
    // manager's request afterwards still finds it and gets 1000.
    expect(await remove(accounts.worker), path).toMatchObject({ status: 1001 })
    expect(await remove(accounts.manager), path).toMatchObject({ status: 1000 })
  }
})
