import { describe, expect, it } from 'vitest'
import type { MenuItem } from '@/features/account/menu'
import {
  canShowTeamSign, currentIdentity, identityDisplayList, normalizeHomeMessages, visibleHomeMenu, type IdentityCompany,
} from './HomeIdentityHelpers'
import { homeMenuRoute, homeMenuTarget } from './homeMenuRoute'

const item = (ImgName: string, more: Partial<MenuItem> = {}): MenuItem => ({ Name: ImgName, ImgName, ...more })

const companies: IdentityCompany[] = [
  { id: 11, company_name: '甲', default_id: 0, project: [{ project_id: 7, name: '一期', default_id: 1, position_name: '班组长' }] },
  { id: 12, company_name: '乙', default_id: 1, position_name: '总经理', project: [{ name: '乙', default_id: 0 }] },
]

describe('identity', () => {
  it('finds the current company and the current position independently', () => {
    expect(currentIdentity(companies)).toEqual({ companyId: 12, projectId: 7, positionName: '班组长' })
  })

  it('marks the first entry in the picker only when nothing is current', () => {
    const none = companies.map(company => ({ ...company, default_id: 0 }))
    expect(identityDisplayList(none).map(({ default_id }) => default_id)).toEqual([1, 0])
    expect(currentIdentity([{ ...none[1]! }])).toEqual({ companyId: undefined, projectId: 0, positionName: '' })
    expect(identityDisplayList(companies)).toBe(companies)
  })
})

describe('menu', () => {
  const groups = [
    { child: [item('qingjia'), item('jubaoxinxi'), item('gongrenqiandao')] },
    { child: [item('gongzuorizhiguanli')] },
  ]

  it.each([
    [{ projectId: 7, positionName: '' }, ['qingjia', 'jubaoxinxi'], true],
    [{ projectId: 0, positionName: '总经理' }, ['qingjia', 'jubaoxinxi'], false],
    [{ projectId: 0, positionName: '会计' }, ['qingjia'], false],
  ])('shows %o its entries', (identity, codes, teamSign) => {
    expect(visibleHomeMenu(groups, identity).map(({ child }) => child.map(({ ImgName }) => ImgName))).toEqual([codes])
    expect(canShowTeamSign(groups, identity)).toBe(teamSign)
  })

  it.each([
    ['总经办', 0, 1],
    ['财务部', 3, 2],
    ['工程部', 1, 1],
    ['工程部', 0, 0],
  ])('opens the wages of %s, rank %i, with role %i', (departmentName, rank, role) => {
    const target = homeMenuTarget(item('gongziguanli'), { departmentName, rank, approvalCount: {} })
    expect(target?.params).toMatchObject({ rank: role, child: [] })
  })

  it('writes a route with its query in the order of the table', () => {
    const context = { groupId: 3, typeId: 2, auth: 1, approvalCount: { count: 4 } }
    expect(homeMenuRoute(item('renyuanguanli', { childs: [item('a')] }), context))
      .toBe('/pages/person/index/index?id=3&typeID=2&auth=1&child=[{"Name":"a","ImgName":"a"}]')
    expect(homeMenuRoute(item('shenpi'), context)).toBe('/pages/user/approval/approval?child=[]&noArvnum={"count":4}')
    expect(homeMenuRoute(item('toString'), context)).toBe('')
  })
})

it('turns the message groups into one marquee', () => {
  const answer = {
    status: 1000,
    message: '',
    data: [
      { type: '0' as const, data: [{ title: '停电通知', id: 5 }] },
      { type: 1 as const, data: [{ title: '请假', content: '已同意', send_id: 9 }] },
      { type: 1 as const },
      { type: 2 as const, data: { content: '' } },
      { type: 3 as const, data: { content: '光荣榜' } },
    ],
  }
  expect(normalizeHomeMessages(answer)).toEqual([
    { Type: 0, content: '停电通知', send_id: 5 },
    { Type: 1, content: '请假：已同意', send_id: 9 },
    { Type: 3, content: '光荣榜' },
  ])
})
