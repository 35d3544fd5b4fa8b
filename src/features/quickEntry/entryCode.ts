/*
 * Checks a filled-in form against its project and template and turns it into what a registration
 * code carries, then has the server draw the code. buildPayload returns either the payload or a
 * text to show, so a caller must test for a string before it hands the result to makeCode. The
 * places for new workers go in twice for a project: as a list with one target per trade, and as
 * the single target of the older forms.
 */
import { settingsOf } from '@/common/answers'
import { api } from '@/common/api'
import { isWage, type RcdjPayload } from '@/features/siteEntry/siteCode'
import type { EmploymentTemplate, QuickEntryLastForm, QuickEntryProject } from './context'
import { buildTargetsPayload, companyDirectPick, legacyTarget, type EntryTargetNode } from './targets'
import { buildWorkTypesPayload, complete, isGeneric, type WorkType } from './workTypes'

export const VALID_MINUTES = 10

export const effectivePositionName = ({ positionName, customPosition }: QuickEntryLastForm) =>
  positionName === '自定义' ? customPosition.trim() : positionName

export function qrDisplayName(project: string, position: string) {
  // One 项目 at the end is cut, because the name below adds it again: "云栖苑项目" and "云栖苑" both become
  // "云栖苑项目-…".
  const name = project.trim().replace(/项目$/, '')
  return name ? `${name}项目-${position}-入场登记` : '入场登记'
}

interface Job {
  companyId: number
  project?: QuickEntryProject
  template?: EmploymentTemplate
  form: QuickEntryLastForm
  workTypes: readonly WorkType[]
  /** Nodes of the organisation, and those that were picked. */
  nodes: readonly EntryTargetNode[]
  picks: readonly number[]
}

/** What the code says to a worker; or a text that names what is missing. */
export function buildPayload({ companyId, project, template, form, workTypes, nodes, picks }: Job): RcdjPayload | string {
  if (!project || !template) return '请先选择项目与用工模版'
  const position = effectivePositionName(form)
  if (!position) return '请输入自定义岗位名称'
  // Nobody could register without a trade or a wage.
  const wage_config = isGeneric(template) ? buildWorkTypesPayload(workTypes) : complete(template.wage_config)
  if (!wage_config.length) return '请选择工种'
  const wage = form.wage.trim()
  // An empty wage passes only while the worker may fill it in; a wage that is given is checked in
  // either case.
  if (!wage && !form.wageEditable) return '请输入岗位日薪，或勾选「可编辑」'
  if (wage && !isWage(wage)) return '岗位日薪不正确'

  const { leader, project_id } = project
  const isCompany = project_id === 0
  // The empty list also keeps `targets` out of the company's payload, since spreading a length of
  // 0 adds no key.
  const targets = isCompany ? [] : buildTargetsPayload(picks, nodes)
  return {
    company_id: companyId,
    specialty_id: template.id,
    contract_template_id: template.contract_template_id,
    project_id,
    leader_mobile: leader?.mobile ?? '',
    leader_name: leader?.name ?? '',
    leader_position: leader?.position ?? '',
    org_sys_pos_id: leader?.org_sys_pos_id ?? 0,
    position_name: position,
    wage,
    wage_editable: form.wageEditable ? 1 : 0,
    valid_minutes: VALID_MINUTES,
    wage_config,
    ...(isCompany ? { target_org_node_id: 0, target_group_new: 0, target_team_node_id: 0 } : legacyTarget(picks, nodes)),
    ...(isCompany && { entry_org_type: 'company', ...companyDirectPick(picks, nodes) }),
    ...(targets.length && { targets }),
  }
}

export async function makeCode(name: string, payload: RcdjPayload) {
  interface Answer { qr_base64?: string; business_name?: string }
  const { qr_base64: image, business_name } = settingsOf(
    await api.qrBusinessGenerate<Answer>({ abbr: 'rcdj', name, value: JSON.stringify(payload) }),
  )
  return { image, title: business_name || '快速入职二维码' }
}
