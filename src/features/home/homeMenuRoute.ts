import type { Id, Numeric } from '@/common/answers'
import type { MenuItem } from '@/features/account/menu'
import type { Routes } from '@/kit/pages'

/** 0 staff, 1 management, 2 finance. */
export type WageRole = 0 | 1 | 2

/** What the opened pages want to know of the user. */
interface MenuRouteContext {
  groupId?: Id
  typeId?: Id
  auth?: Numeric
  departmentName?: string
  rank?: Numeric
  userId?: Id
  /** The pending approval counts of the last poll. */
  approvalCount: Record<string, unknown>
}

interface MenuTarget {
  route: string
  params: Record<string, unknown>
}

type ParamsOf = (context: MenuRouteContext, child: MenuItem[]) => Record<string, unknown>

const withChild: ParamsOf = (_, child) => ({ child })
const toWages: ParamsOf = (context, child) => ({ rank: wageRole(context), userid: context.userId, child })

/** The page behind each menu code, and the parameters that it gets. */
const targets: Record<string, { route: `/${keyof Routes}`; params?: ParamsOf }> = {
  shenpi: { route: '/pages/user/approval/approval', params: ({ approvalCount }, child) => ({ child, noArvnum: approvalCount }) },
  xiangmuguanli: { route: '/pages/project/index/index', params: withChild },
  gonggaotongzhi: { route: '/pages/notice/index/index' },
  shebeiguanli: { route: '/pages/equip/index/index', params: withChild },
  gongzuorizhi: { route: '/pages/journal/index/index' },
  yuangongrizhi: { route: '/pages/journal/points' },
  gongzuobaogao: { route: '/pages/report/index/index' },
  chaxun: { route: '/pages/search/index/index', params: ({ groupId, typeId }, child) => ({ id: groupId, typeID: typeId, child }) },
  chanliangchaxun: { route: '/pages/yield/index/index', params: withChild },
  shengchanguanli: { route: '/pages/production/progress' },
  ziliaoguanli: { route: '/pages/production/accept2' },
  feiyongguanli: { route: '/pages/cost/cost', params: () => ({ isHaveArv: 0 }) },
  feiyongshenqing: { route: '/pages/cost/cost', params: () => ({ isHaveArv: 0 }) },
  cailiaoguanli: { route: '/pages/material/receiving/register/register', params: withChild },
  jiaban: { route: '/pages/user/overtime/overTimev2' },
  qingjia: { route: '/pages/user/leave/leave' },
  buka: { route: '/pages/user/patch/patch' },
  renyuanguanli: {
    route: '/pages/person/index/index',
    params: ({ groupId, typeId, auth }, child) => ({ id: groupId, typeID: typeId, auth, child }),
  },
  gaojiguanli: { route: '/pages/superAdmin/superAdmin', params: withChild },
  dakazuobiao: { route: '/pages/coordinate/coordinateList' },
  bangongdidian: { route: '/pages/officelocation/officelocation', params: withChild },
  shangwugoutong: { route: '/pages/commercial/index', params: withChild },
  zhinengdianshu: { route: '/pages/rebarReport/RebarReport' },
  kuaisuruzhi: { route: '/pages/user/quickentry/quickEntry', params: ({ groupId }, child) => ({ company_id: groupId, child }) },
  ruchuguanli: { route: '/pages/user/entrymanage/entryManage', params: withChild },
  gongrenqiandao: { route: '/pages/user/teamSign/teamSign' },
  kaoqinguanli: { route: '/pages/user/teamSign/attendance' },
  jubaoxinxi: { route: '/pages/user/teamSign/reportList' },
  device_manager: { route: '/pages/card/device/device' },
  material_card: { route: '/pages/card/materialcard/materialcard' },
  project_receive_material: { route: '/pages/card/receive/receive' },
  deliver_product_manager: { route: '/pages/card/shipment/shipment' },
  statistical_summary: { route: '/pages/card/summary/summary' },
  support_manager: { route: '/pages/card/supplier/supplier' },
  gongziguanli: { route: '/pages/wages/wages', params: toWages },
  gongzichakan: { route: '/pages/wages/wages', params: toWages },
}

function wageRole({ departmentName, rank }: MenuRouteContext): WageRole {
  if (departmentName === '总经办') return 1
  if (departmentName === '财务部') return 2
  return Number(rank) > 0 ? 1 : 0
}

/** The page that a menu entry opens; nothing for a code that the app doesn't know. */
export function homeMenuTarget({ ImgName, childs }: MenuItem, context: MenuRouteContext): MenuTarget | undefined {
  const target = Object.hasOwn(targets, ImgName) ? targets[ImgName] : undefined
  return target && { route: target.route, params: target.params?.(context, childs ?? []) ?? {} }
}

/** The address that a menu entry opens, as one plain text; empty for an unknown code. */
export function homeMenuRoute(item: MenuItem, context: MenuRouteContext) {
  const target = homeMenuTarget(item, context)
  if (!target) return ''
  const query = Object.entries(target.params)
    .map(([name, value]) => `${name}=${typeof value === 'object' ? JSON.stringify(value) : value ?? ''}`)
  return target.route + (query.length ? `?${query.join('&')}` : '')
}
