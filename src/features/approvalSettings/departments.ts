import type { OrgNode } from '@/features/organisation/orgNode'
import { storage } from '@/kit/storage'

/** The departments of the organisation that was looked at last. */
export const storedDepartments = () => storage.get<OrgNode[]>('structure_department_list') ?? []
