import type { Feature } from '../../feature'
import { flowEditing } from './flowEditing'
import { flowSettings } from './flowSettings'

export default [flowSettings, flowEditing] satisfies Feature[]
