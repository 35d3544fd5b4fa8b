import type { Person } from '../account/people'

/** A function of the app: an entry of the home page's menu, or of a menu that one of these leads to. */
export interface AppFunction {
  ID: number
  Name: string
  ImgName: string
  Code: string
  is_development: 0 | 1
  childs: AppFunction[]
}

let lastId = 0
const item = (Name: string, ImgName: string, childs: AppFunction[] = []): AppFunction =>
  ({ ID: ++lastId, Name, ImgName, Code: ImgName, is_development: 1, childs })

/** All functions in the groups of the home page. */
export const functionGroups: Record<string, AppFunction[]> = {
  消息与审批: [
    item('扫一扫', 'qr_scan'),
    item('通知中心', 'gonggaotongzhi'),
    item('审批', 'shenpi', [
      item('签到异常审批', 'qiandaoshenpi'),
      item('请假审批', 'qingjiashenpi'),
      item('销假审批', 'quxiaoxiujia'),
      item('加班审批', 'jiabanshenpi'),
      item('补卡审批', 'bukashenpi'),
      item('员工打卡审批', 'shigongpersonsignedexamine'),
      item('费用审批', 'feiyongshenpi'),
      item('财务费用审批', 'caiwufeiyongshenpi'),
      item('工资审批', 'gongzishenpi'),
      item('奖金审批', 'jiangjinshenpi'),
      item('人员审批', 'renyuanshenpi'),
      item('公告审批', 'gonggaoshenpi'),
      item('签署合同', 'hetong'),
    ]),
    item('举报信息', 'jubaoxinxi'),
  ],
  考勤与薪酬: [
    item('工人签到', 'gongrenqiandao'),
    item('考勤管理', 'kaoqinguanli'),
    item('补卡', 'buka'),
    item('请假', 'qingjia'),
    item('加班', 'jiaban'),
    item('工作日志', 'gongzuorizhi'),
    item('今日要点', 'yuangongrizhi'),
    item('工作报告', 'gongzuobaogao'),
    item('费用申请', 'feiyongshenqing'),
    item('工资查看', 'gongzichakan', [item('工资档案', 'gongzidangan'), item('工资条', 'gongzitiao')]),
    item('工资管理', 'gongziguanli', [
      item('工资管理', 'gongziguanli'),
      item('工资档案', 'gongzidangan'),
      item('奖金申请', 'jiangjinshenqing'),
      item('奖金发放', 'jiangjinfafang'),
      item('工资计算', 'gongzijisuan'),
      item('工资条', 'gongzitiao'),
    ]),
  ],
  项目与物资: [
    item('项目管理', 'xiangmuguanli', [
      item('新建项目', 'xinjianxiangmu'),
      item('修改项目', 'xiugaixiangmu'),
      item('楼宇管理', 'louyuguanli'),
      item('查看项目', 'chakanxiangmu'),
      item('资金管理', 'zijinguanli'),
      item('查看资金', 'chakanzijin'),
      item('验收归档', 'yanshouguidang'),
      item('参与项目', 'canyuxiangmu'),
    ]),
    item('生产管理', 'shengchanguanli'),
    item('资料管理', 'ziliaoguanli'),
    item('材料管理', 'cailiaoguanli', [
      item('材料申请', 'cailiaoshenqing'),
      item('材料审批', 'cailiaoshenpi'),
      item('采购申请', 'cailiaocaigoushenqing'),
      item('采购审批', 'rukushenpi'),
      item('采购列表', 'caigouliebiao'),
      item('现场采购', 'xianchangcaigou'),
      item('现场收料', 'shouliao'),
      item('材料入库', 'cailiaoruku'),
      item('材料查询', 'cailiaochaxun'),
      item('材料调度', 'shenqingcailiaodiaodu'),
      item('供应商注册', 'gongyingshangzhuce'),
    ]),
    item('设备管理', 'shebeiguanli', [
      item('添加设备', 'tianjiashebei'),
      item('设备列表', 'shebeiliebiao'),
      item('设备数据', 'chakanshebeishuju'),
      item('设备费用管理', 'shebeifeiyongguanli'),
      item('查看设备费用', 'chakanshebeifeiyong'),
    ]),
    item('产量查询', 'chanliangchaxun',
      ['按时间查询', '按砼标号查询', '按楼号查询', '按做法查询', '按人员查询'].map(name => item(name, 'chanliangchaxun'))),
    item('智能点数', 'zhinengdianshu'),
    item('商务沟通', 'shangwugoutong', [item('沟通记录', 'goutongjilu'), item('施工情况', 'shigongqingkuang')]),
  ],
  入职与人员: [
    item('快速入职', 'kuaisuruzhi'),
    item('入场管理', 'ruchuguanli'),
    item('人员管理', 'renyuanguanli', [
      item('组织架构', 'organizate'),
      item('人员列表', 'person_list'),
      item('企业员工', 'qiyeyuangong'),
      item('企业法人', 'qiyefaren'),
      item('审批事项', 'shenpishixiang'),
      item('签到查询', 'qiandaochaxun'),
      item('团队考勤表', 'tuanduikaoqinbiaochaxun'),
      item('请假加班统计', 'qingjiajiabantongji'),
      item('劳动合同', 'renyuanliebiao'),
    ]),
    item('办公地点', 'bangongdidian', [
      item('查看办公地点', 'chakanbangongdidian'),
      item('新增办公地点', 'zengjiachakanbangongdidian'),
      item('修改办公地点', 'xiugaibangongdidian'),
    ]),
    item('打卡坐标', 'dakazuobiao'),
    item('查询', 'chaxun', [
      item('项目查询', 'xiangmuchaxun'),
      item('参与项目', 'canyuxiangmu'),
      item('设备查询', 'shebeichaxun'),
      item('日志查询', 'gongzuorizhichaxun'),
      item('人员查询', 'renyuanguanlichaxun'),
      item('公告查询', 'gonggaotongzhichaxun'),
      item('签到查询', 'qiandaochaxun'),
      item('团队考勤表', 'tuanduikaoqinbiaochaxun'),
      item('请假加班统计', 'qingjiajiabantongji'),
    ]),
  ],
  罐体与料卡: [
    item('罐体设备', 'device_manager'),
    item('料卡', 'material_card'),
    item('项目收料', 'project_receive_material'),
    item('发货管理', 'deliver_product_manager'),
    item('统计汇总', 'statistical_summary'),
    item('供应商', 'support_manager'),
  ],
}

/** The menu of whoever runs the service. No company can grant it. */
export const operatorMenu = [
  item('高级管理', 'gaojiguanli', [
    item('购买设备', 'tianjiashebei'),
    item('租赁设备', 'zulinshebei'),
    item('设备审核', 'shebeishenhe'),
    item('企业审核', 'qiyeshenhe'),
  ]),
  item('设备管理', 'shebeiguanli', [item('设备列表', 'shebeiliebiao')]),
]

const forWorkers = new Set([
  'qr_scan', 'gonggaotongzhi', 'kaoqinguanli', 'buka', 'qingjia', 'jiaban', 'gongzuorizhi', 'yuangongrizhi', 'feiyongshenqing',
  'gongzichakan', 'gongzidangan', 'gongzitiao', 'chaxun', 'canyuxiangmu', 'gongzuorizhichaxun', 'qiandaochaxun',
])

/** The super administrator only administers: whoever works too has an identity of their own for that. */
const forThoseWhoWork = new Set([
  'gongrenqiandao', 'buka', 'qingjia', 'jiaban', 'gongzuorizhi', 'yuangongrizhi', 'gongzuobaogao', 'feiyongshenqing', 'gongzichakan',
])

/** What somebody may do in the organisation once they have its page. */
const right = (Name: string) => ({ ID: ++lastId, Name })
export const rights = {
  viewCompany: right('查看企业组织架构'),
  editCompany: right('编辑企业组织架构'),
  editProjects: right('编辑项目组织架构'),
  addProjects: right('新建项目组织架构'),
  setApprovals: right('审批流程配置'),
}
export type Right = keyof typeof rights

/** A crew's foreman signs it in, is the first whom its requests wait for, and orders what it builds with. */
const forForemen = new Set([
  'gongrenqiandao', 'shenpi', 'qingjiashenpi', 'quxiaoxiujia', 'jiabanshenpi', 'bukashenpi', 'feiyongshenpi', 'renyuanshenpi',
  'cailiaoguanli', 'cailiaoshenqing', 'shouliao',
])

function functionsFor(isFor: (code: string) => boolean) {
  const choose = (items: AppFunction[]): AppFunction[] =>
    items.filter(({ ImgName }) => isFor(ImgName)).flatMap(item => [item, ...choose(item.childs)])
  return choose(Object.values(functionGroups).flat()).map(({ ID }) => ID)
}

export const functionsOfForemen = () => functionsFor(code => forForemen.has(code))

/** Whoever looks after materials has the whole menu of these. */
const forBuyers = new Set(Object.values(functionGroups).flat()
  .filter(({ ImgName }) => ImgName === 'cailiaoguanli')
  .flatMap(({ ImgName, childs }) => [ImgName, ...childs.map(child => child.ImgName)]))

const menus: Partial<Record<Person['role'], (code: string) => boolean>> = {
  1: code => !forThoseWhoWork.has(code),
  14: code => forWorkers.has(code) || forBuyers.has(code),
  36: code => forWorkers.has(code),
}
const managersMenu = (code: string) => code !== 'gongzichakan'

/** What a role brings by itself, as the ids of functions and rights. */
export function functionsOfRole({ role }: Pick<Person, 'role'>) {
  const functions = functionsFor(menus[role] ?? managersMenu)
  return [...functions, ...role === 1 ? Object.values(rights).map(({ ID }) => ID) : []]
}
