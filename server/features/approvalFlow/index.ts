import type { Feature } from '../../feature'
import { approvalFlows } from './approvalFlows'
import { decisions } from './decisions'
import { flowForms } from './flowForms'
import { requests } from './requests'

export default [approvalFlows, flowForms, requests, decisions] satisfies Feature[]
