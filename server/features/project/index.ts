/*
 * Gathers the features of this folder into one list, with `satisfies` checking them against
 * `Feature`.
 */
import type { Feature } from '../../feature'
import { buildings } from './buildings'
import { firms } from './firms'
import { projectFiles } from './projectFiles'
import { projects } from './projects'
import { projectStaff } from './projectStaff'

export default [firms, projectFiles, buildings, projectStaff, projects] satisfies Feature[]
