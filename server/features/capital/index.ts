import type { Feature, MemberCall } from '../../feature'
import { mustUse } from '../organisation/menu'
import { capitals } from './capitals'
import { projectCosts } from './costs'
import { ledgers } from './ledgers'

/** Money and wages concern only those who have them in their menu. */
const guarded = ({ operations = [], ...feature }: Feature): Feature => ({
  ...feature,
  operations: operations.map(operation => (operation.forMembers
    ? {
        ...operation,
        answer: (call: MemberCall) => {
          mustUse(call, 'zijinguanli', 'chakanzijin')
          return operation.answer(call)
        },
      }
    : operation)),
})

export default [projectCosts, capitals, ledgers].map(guarded) satisfies Feature[]
