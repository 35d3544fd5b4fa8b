import type { Feature } from '../../feature'
import { approvalFlows } from './approvalFlows'
import { flowForms } from './flowForms'
import { requests } from './requests'

export default [approvalFlows, flowForms, requests] satisfies Feature[]
