import type { Feature } from '../../feature'
import { legalPersons } from './legalPersons'
import { memberProjects } from './memberProjects'
import { staff } from './staff'

export default [staff, memberProjects, legalPersons] satisfies Feature[]
