import type { Fields } from '../server/params'
import type { Account, Server } from './signIn'

/** Sends a request as its form does: along the flow that the server proposes. */
export async function ask(server: Server, account: Account, path: string, type: number, facts: Fields) {
  const caller = server.as(account.phone)
  const { data: user } = await caller.get<Record<string, number>>('user/getinfo')
  const { category, division_id, staff_type, project_id, org_identities_id, org_self_person_id } = user!
  const post = { category, division_id, identities_id: org_identities_id, person_id: org_self_person_id }
  const { data: flow } = await caller.post<{ try_flowid: number; list: object[] }>('v5/org-try-flow/approver', {
    type, ...post, staff_type, project_id, day: facts.Days ?? 1,
  })
  return caller.post(path, { ...facts, ...post, try_flowid: flow!.try_flowid, approval: flow!.list })
}
