import { listOf, type Numeric } from '@/common/answers'
import type { Answer } from '@/common/request'
import type { MenuGroup, MenuItem } from '@/features/account/menu'

/** A company in which the user holds a position. */
export interface IdentityCompany {
  id: number
  company_name: string
  /** 1 for the current one. */
  default_id: number
  position_name?: string
  departments?: IdentityDepartment
  project?: IdentityProject[]
}

/** A position inside a company: in one of its projects, or in the company itself (no `project_id`). */
export interface IdentityProject {
  project_id?: number
  name: string
  default_id: number
  /** 1 when something waits for the user there. */
  is_msg?: number
  pending_state?: Numeric
  position_name?: string
  departments?: IdentityDepartment
}

interface IdentityDepartment {
  person_id?: number
  division_name?: string
  position_name?: string
}

/** What the user wants to work as. */
export interface IdentityChoice {
  companyId: number
  project: IdentityProject
}

export interface CurrentIdentity {
  companyId?: number
  /** 0 for none. */
  projectId: number
  positionName: string
}

export const isCurrent = ({ default_id }: { default_id: number }) => Number(default_id) === 1

/** Something waits for the user in an identity other than the current one. */
export const hasNews = ({ project }: IdentityCompany) => Boolean(project?.some(isNews))
export const isNews = (entry: IdentityProject) => Boolean(Number(entry.is_msg)) && !isCurrent(entry)

export const currentCompany = (companies: IdentityCompany[]) => companies.find(isCurrent)

export function currentIdentity(companies: IdentityCompany[]): CurrentIdentity {
  const companyId = currentCompany(companies)?.id
  for (const company of companies) {
    const project = company.project?.find(isCurrent)
    if (!project) continue
    const departments = project.departments?.position_name ? project.departments : company.departments
    return {
      companyId,
      projectId: Number(project.project_id) || 0,
      positionName: String(departments?.position_name || project.position_name || company.position_name || ''),
    }
  }
  return { companyId, projectId: 0, positionName: '' }
}

/** The list as the picker shows it: when nothing is current yet, the first entry stands in. */
export function identityDisplayList(companies: IdentityCompany[]): IdentityCompany[] {
  if (!companies.length || companies.some(({ default_id }) => default_id !== 0)) return companies
  return companies.map((company, index) => ({
    ...company,
    default_id: index === 0 ? 1 : 0,
    project: company.project?.map((project, place) => ({ ...project, default_id: index === 0 && place === 0 ? 1 : 0 })),
  }))
}

const GENERAL_MANAGER = '总经理'

const isHidden = ({ ImgName }: MenuItem, { projectId, positionName }: CurrentIdentity) =>
  ImgName === 'gongzuorizhiguanli' ||
  ImgName === 'gongrenqiandao' ||
  (ImgName === 'jubaoxinxi' && projectId === 0 && positionName !== GENERAL_MANAGER)

/** The menu that the grid shows in this identity; empty groups drop out. */
export function visibleHomeMenu(groups: MenuGroup[], identity: CurrentIdentity): MenuGroup[] {
  if (!Array.isArray(groups)) return []
  return groups
    .map(group => ({ ...group, child: (group.child ?? []).filter(item => !isHidden(item, identity)) }))
    .filter(group => group.child.length)
}

/** Leaders of a project's crews get the worker sign-in on their attendance card instead of the grid. */
export const canShowTeamSign = (groups: MenuGroup[], { projectId }: CurrentIdentity) =>
  projectId > 0 && groups.some(group => group.child?.some(({ ImgName }) => ImgName === 'gongrenqiandao'))

/** 0 a notice, 1 a message, 2 people arriving at work, 3 the honour roll. */
export type HomeMarqueeType = 0 | 1 | 2 | 3

export interface HomeMarqueeItem {
  Type: HomeMarqueeType
  content: string
  send_id?: number
}

export type MarqueeGroup =
  | { type: 0 | '0'; data?: { title: string; id: number }[] }
  | { type: 1 | '1'; data?: { title: string; content: string; send_id: number }[] }
  | { type: 2 | 3 | '2' | '3'; data?: { content?: string } }

export function normalizeHomeMessages(answer: Answer<MarqueeGroup[]>): HomeMarqueeItem[] {
  return listOf(answer).flatMap((group): HomeMarqueeItem[] => {
    switch (group.type) {
      case 0: case '0':
        return listOf(group).map(({ title, id }) => ({ Type: 0, content: title, send_id: id }))
      case 1: case '1':
        return listOf(group).map(({ title, content, send_id }) => ({ Type: 1, content: `${title}：${content}`, send_id }))
      case 2: case '2': case 3: case '3':
        return group.data?.content ? [{ Type: Number(group.type) as 2 | 3, content: group.data.content }] : []
      default:
        return []
    }
  })
}
