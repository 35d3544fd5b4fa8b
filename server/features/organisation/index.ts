import type { Feature } from '../../feature'
import { attendanceSchemes } from './attendanceSchemes'
import { contacts } from './contacts'
import { members } from './members'
import { organisation } from './organisation'
import { orgNodes } from './orgNodes'
import { orgPeople } from './orgPeople'
import { orgTree } from './orgTree'
import { permissions } from './permissions'
import { positions } from './positions'
import { organisationRights } from './rights'

export default [
  organisation,
  organisationRights,
  orgTree,
  orgNodes,
  orgPeople,
  positions,
  members,
  permissions,
  contacts,
  attendanceSchemes,
] satisfies Feature[]
