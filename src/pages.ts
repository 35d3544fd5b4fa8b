import type { Id } from '@/common/answers'
import type { PageSettings } from '@/kit/pages'
import type { PartAddress } from '@/features/acceptance/progress'
import type { TypedAddress } from '@/features/acceptance/typedBuildings'
import type { MenuItem } from '@/features/account/menu'
import type { CompanyApplication } from '@/features/operator/companyReviews'
import type { ApprovalCounts } from '@/features/approvals/hub'
import type { PeopleOrder } from '@/features/approvals/people'
import type { MaterialCardRow } from '@/features/cards/materialCards'
import type { CardAtTankParams } from '@/features/cards/shipments'
import type { Branch, Condition } from '@/features/approvalSettings/condition'
import type { ApprovalSettingsItem, SettingsOwner } from '@/features/approvalSettings/menu'
import type { NodePeople } from '@/features/approvalSettings/nodePeople'
import type { OrgType } from '@/features/organisation/orgNode'
import type { DeviceInProject, DeviceWorkQuery } from '@/features/devices/work'
import type { Invoice, Payment } from '@/features/capital/ledgers'
import type { BuildingPart } from '@/features/journals/journalForm'
import type { Span } from '@/features/journals/archive'
import type { LeaveRow } from '@/features/leave/leaveForm'
import type { OvertimeRow } from '@/features/leave/overtime'
import type { DeliveryAddress } from '@/features/materials/applications'
import type { TaskToBuy } from '@/features/materials/buying'
import type { MaterialOnSite } from '@/features/materials/sitePurchases'
import type { Supplier } from '@/features/materials/suppliers'
import type { Audience, AudienceGroup } from '@/features/notices/audience'
import type { MaterialToBuy } from '@/features/materials/purchaseRequests'
import type { AddSiblingContext } from '@/features/project/buildings'
import type { ContactRow } from '@/features/project/contacts'
import type { OtherStaffChoice } from '@/features/project/olderProject'
import type { OtherRegEntry } from '@/features/registration/otherRegistrations'
import type { CountReport } from '@/features/sheets/rebarCounting'
import type { AcceptanceContext, FormAddress } from '@/features/sheets/workbook'
import type { CoordinateRow } from '@/features/signIn/coordinates'
import type { SignInCorrection } from '@/features/signIn/corrections'
import type { RcdjPayload } from '@/features/siteEntry/siteCode'
import { firstPages } from './firstPages'

/** Every page by its route, letter for letter, with what its window has of its own. */
export const pageTable = {
  ...firstPages,

  'pages/user/approval/approval': { title: '审批' },
  'pages/user/approval/builders': { title: '员工打卡审批', bar: 'kit' },
  'pages/user/approval/costArv': { title: '费用审批', bar: 'kit' },
  'pages/user/approval/costArvDetail': { title: '详情' },
  'pages/user/approval/costArvDetailDevice': { title: '详情' },
  'pages/user/approval/costArvDetailv2': { title: '', bar: 'navbar' },
  'pages/user/approval/groupArv': { title: '企业审核' },
  'pages/user/approval/groupDetail': { title: '详情' },
  'pages/user/approval/laborEntrPreContract': { title: '合同预览', bar: 'kit', public: true },
  'pages/user/approval/laborEntryArv': { title: '员工入场审批', bar: 'kit' },
  'pages/user/approval/leaveArv': { title: '请假审批', bar: 'kit' },
  'pages/user/approval/leaveArvDetail': { title: '详情' },
  'pages/user/approval/leaveArvDetailv2': { title: '', bar: 'navbar' },
  'pages/user/approval/overtimeArv': { title: '加班审批', bar: 'kit' },
  'pages/user/approval/overtimeArvDetail': { title: '详情' },
  'pages/user/approval/overtimeArvDetailv2': { title: '', bar: 'navbar' },
  'pages/user/approval/patchArv': { title: '补卡审批', bar: 'kit' },
  'pages/user/approval/patchArvDetail': { title: '详情' },
  'pages/user/approval/patchArvDetailv2': { title: '', bar: 'navbar' },
  'pages/user/approval/peopleArv': { title: '人员审批', bar: 'kit' },
  'pages/user/approval/peopleArvDetail': { title: '审批详情', bar: 'kit' },
  'pages/user/approval/signInArv': { title: '签到异常审批' },
  'pages/user/approval/signInArvOneNew': { title: '' },
  'pages/user/blacklist/blackAdd': { title: '添加黑名单' },
  'pages/user/blacklist/blackDetail': { title: '', bar: 'kit' },
  'pages/user/blacklist/blacklist': { title: '', bar: 'kit' },
  'pages/user/cancelLeave/cancelLeave': { title: '销假审批', bar: 'kit' },
  'pages/user/entrymanage/entryManage': { title: '入场管理', bar: 'navbar' },
  'pages/user/entrymanage/entrySafetyManagement': { title: '入场安全管理', bar: 'navbar' },
  'pages/user/forgetpwd/forgetpwd': { title: '', bar: 'kit', public: true },
  'pages/user/index/otherIndex': { title: '', blank: true },
  'pages/user/index/superManagerDesc': { title: '超级管理员说明', bar: 'navbar' },
  'pages/user/leave/leave': { title: '请假申请' },
  'pages/user/leave/leaveAddv3': { title: '', bar: 'navbar' },
  'pages/user/leave/leaveCirculation': { title: '销假记录' },
  'pages/user/leave/leaveCirculationv2': { title: '', bar: 'navbar' },
  'pages/user/leave/leaveDestroy': { title: '', bar: 'navbar' },
  'pages/user/leave/leaveDetail': { title: '详情', bar: 'kit' },
  'pages/user/login/exam/detail': { title: '答题详情', bar: 'navbar', public: true },
  'pages/user/login/exam/exam': { title: '答题', bar: 'navbar', public: true },
  'pages/user/login/exam/result': { title: '查看结果', bar: 'navbar', public: true },
  'pages/user/login/sanCodeReg/confirmInfo': { title: '查看信息', bar: 'navbar', public: true },
  'pages/user/login/sanCodeReg/contractPreview': { title: '', bar: 'navbar', public: true },
  'pages/user/login/sanCodeReg/result': { title: '结果反馈', bar: 'navbar', public: true },
  'pages/user/login/sanCodeReg/sanCodeReg': { title: '劳务班组信息填写', bar: 'navbar', public: true },
  'pages/user/login/userManual': { title: '', bar: 'navbar', public: true },
  'pages/user/mine/mine': { title: '个人信息', bar: 'kit' },
  'pages/user/mine/setCategory': { title: '设置专业类别' },
  'pages/user/overtime/overtimeDetail': { title: '详情' },
  'pages/user/overtime/overTimeList': { title: '', bar: 'navbar' },
  'pages/user/overtime/overTimev2': { title: '', bar: 'navbar' },
  'pages/user/patch/patch': { title: '', bar: 'navbar' },
  'pages/user/patch/patchDetail': { title: '补卡详情' },
  'pages/user/patch/patchList': { title: '', bar: 'navbar' },
  'pages/user/quickentry/quickEntry': { title: '快速入职', bar: 'navbar' },
  'pages/user/quit/quit': { bar: 'navbar', darkText: true },
  'pages/user/register/next/next': { title: '', bar: 'kit', public: true },
  'pages/user/register/otherReg/otherReg': { title: '', bar: 'kit', public: true },
  'pages/user/register/staffNext/staffNext': { title: '', bar: 'kit', public: true },
  'pages/user/signIn/signIn': { title: '', bar: 'navbar' },
  'pages/user/teamSign/attendance': { title: '考勤管理', bar: 'navbar', refresh: true },
  'pages/user/teamSign/attendanceDetail': { title: '考勤表', bar: 'navbar' },
  'pages/user/teamSign/endConfirm': { title: '核对工时', bar: 'navbar' },
  'pages/user/teamSign/endSelect': { title: '选择人员', bar: 'navbar' },
  'pages/user/teamSign/myWorkTime': { title: '我的工时', refresh: true },
  'pages/user/teamSign/report': { title: '工时举报' },
  'pages/user/teamSign/reportDetail': { title: '举报详情' },
  'pages/user/teamSign/reportList': { title: '举报信息', bar: 'navbar', refresh: true },
  'pages/user/teamSign/teamSign': { title: '工人签到二维码', bar: 'navbar', refresh: true },
  'pages/user/version/version': { title: '版本更新', bar: 'navbar' },

  'pages/agree/userAgree/userAgree': { title: '服务协议', public: true },
  'pages/agree/userPrivacy/userPrivacy': { title: '隐私政策', public: true },

  'pages/feedback/feedback': { title: '意见反馈', bar: 'kit' },
  'pages/feedback/feedBackDetail': { title: '反馈详情' },
  'pages/feedback/feedBackList': { title: '反馈列表' },

  'pages/share/share': { title: 'TandrelAPP分享', bar: 'kit', darkText: true, public: true },

  'pages/empty': { title: '' },
  'pages/pre': { title: '预览图片', bar: 'none', barColor: '#000', public: true },

  'pages/dev/devIndex': { title: '测试', public: true },
  'pages/dev/getLocation': { title: '定位测试', bar: 'kit', public: true },
  'pages/dev/scanKitTest': { title: '扫码测试', bar: 'kit', public: true },
  'pages/dev/selectCrud': { title: 'Select 增删改', bar: 'kit', public: true },
  'pages/dev/uploadTest': { title: '上传测试', bar: 'kit', public: true },

  'components/vek/Download': { public: true },

  'pages/person/approvalProcessSetting/addBranch': { title: '', bar: 'navbar' },
  'pages/person/approvalProcessSetting/front': { title: '', bar: 'navbar' },
  'pages/person/approvalProcessSetting/index': { title: '', bar: 'navbar' },
  'pages/person/approvalProcessSetting/setUsers': { title: '', bar: 'navbar' },
  'pages/person/detail/detail': { bar: 'kit', darkText: true },
  'pages/person/index/index': { title: '人员管理' },
  'pages/person/leaveDetail': { title: '请假统计' },
  'pages/person/leaveOrovertime': { title: '请假/加班统计' },
  'pages/person/legal/legal': { title: '', bar: 'navbar' },
  'pages/person/list/list': { title: '企业员工' },
  'pages/person/overtimeDetail': { title: '加班统计' },
  'pages/person/permissions/permissions': { bar: 'kit', darkText: true },
  'pages/person/structurev2/addUser': { title: '', bar: 'navbar' },
  'pages/person/structurev2/attendance': { title: '', bar: 'navbar' },
  'pages/person/structurev2/permission': { title: '', bar: 'navbar' },
  'pages/person/structurev2/structure': { title: '', bar: 'navbar' },
  'pages/person/userlist/userlist': { title: '', bar: 'navbar' },

  'pages/search/allSearch': { title: '团队考勤表' },
  'pages/search/index/index': { title: '查询' },
  'pages/search/oneSearchTable': { title: '考勤表' },
  'pages/search/search': { title: '签到查询' },
  'pages/search/searchOne': { title: '签到查询' },

  'pages/coordinate/coordinateAdd': { title: '新增' },
  'pages/coordinate/coordinateList': { title: '打卡坐标' },

  'pages/officelocation/addLocation': { title: '新建办公地点' },
  'pages/officelocation/editLocation': { title: '修改办公地点' },
  'pages/officelocation/locationList': { title: '办公地点列表' },
  'pages/officelocation/officelocation': { title: '办公地点' },
  'pages/officelocation/officelocationDetail': { title: '查看办公地点' },
  'pages/officelocation/originalLocation': { title: '增加办公地点', buttons: [{ text: '新建', width: '50px' }] },

  'pages/project/add/add': { title: '新建项目' },
  'pages/project/add/addAndEdit': { title: '', bar: 'navbar' },
  'pages/project/add/selectGeneral': { title: '', bar: 'navbar' },
  'pages/project/addProType': { title: '新增项目类型' },
  'pages/project/capital/addInvoice': { title: '新增发票' },
  'pages/project/capital/addReceivable': { title: '新增回款' },
  'pages/project/capital/capital': { title: '', bar: 'kit' },
  'pages/project/capital/invoice': { title: '发票列表' },
  'pages/project/capital/newAddcontract': { title: '合同金额' },
  'pages/project/capital/newAddsettle': { title: '结算额' },
  'pages/project/capital/newCap': { title: '资金管理' },
  'pages/project/capital/receivableList': { title: '回款列表' },
  'pages/project/capital/seeCapital': { title: '查看资金', bar: 'kit' },
  'pages/project/capital/seeInovice': { title: '发票', bar: 'kit' },
  'pages/project/edit/addBuilding': { title: '添加部位' },
  'pages/project/edit/edit': { title: '编辑项目', bar: 'kit' },
  'pages/project/edit/floorEdit2': { title: '楼号管理' },
  'pages/project/edit/seeGeneral': { title: '总包联系人' },
  'pages/project/edit/seeProject': { title: '查看项目', bar: 'kit' },
  'pages/project/editList/editList': { title: '项目列表' },
  'pages/project/file/file': { title: '归档验收' },
  'pages/project/file/fileProList': { title: '项目列表' },
  'pages/project/index/index': { title: '项目管理', bar: 'kit' },
  'pages/project/information': { title: '施工单位其他人员', bar: 'kit' },
  'pages/project/joinDetail': { title: '', bar: 'kit' },
  'pages/project/joinList': { title: '参与项目' },
  'pages/project/list/list': { title: '查看项目', bar: 'navbar' },
  'pages/project/mvone/mvone': { bar: 'kit', darkText: true },
  'pages/project/one/one': { bar: 'kit', darkText: true },
  'pages/project/produce/one/one': { title: '详情' },
  'pages/project/produce/produce': { bar: 'kit', darkText: true },
  'pages/project/produce/producejoin': { title: '', bar: 'kit' },
  'pages/project/projectCost/businessCost': { title: '业务成本' },
  'pages/project/projectCost/deviceCost': { title: '机械成本' },
  'pages/project/projectCost/laborCost': { title: '人工成本' },
  'pages/project/projectCost/materialCost': { title: '材料成本' },
  'pages/project/projectCost/otherCost': { title: '其他成本' },
  'pages/project/projectCost/otherMonthCost': { title: '人工成本' },
  'pages/project/projectCost/projectCost': { title: '项目总成本' },
  'pages/project/receiving/receiving': { bar: 'kit', darkText: true },
  'pages/project/receiving/receivingjoin': { title: '', bar: 'kit' },
  'pages/project/selectGeneral': { title: '施工单位项目负责人' },
  'pages/project/selectSubItem': { title: '分部分项检验批' },

  'pages/production/accept': { title: '项目验收' },
  'pages/production/accept2': { title: '资料管理' },
  'pages/production/acceptProgressLog': { title: '进度日志' },
  'pages/production/acceptProgressNegotiation': { title: '洽商记录' },
  'pages/production/exports2': { title: '查看导出', bar: 'kit' },
  'pages/production/preview': { title: '预览文件' },
  'pages/production/progress': { title: '生产管理', buttons: [{ text: '上报进度' }] },
  'pages/production/report': { title: '上报进度' },
  'pages/production/reportDetail': { title: '--' },
  'pages/production/witnessList': { title: '见证记录' },

  'pages/building/archiveList': { title: '归档列表及流程' },
  'pages/building/building': { title: '楼宇管理' },
  'pages/building/building2': { title: '' },
  'pages/building/buildingList': { title: '项目列表' },
  'pages/building/manageAdd': { title: '楼宇管理' },

  'pages/formTemplates/customForms': { title: '施工资料', bar: 'kit' },
  'pages/formTemplates/witnessRecords': { title: '' },

  'pages/rebarReport/RebarReport': { title: '钢筋报告', bar: 'navbar' },
  'pages/rebarReport/ReportResult': { title: '报告结果', bar: 'navbar' },

  'pages/matchingmeter/list': { title: '配套用表', bar: 'none', blank: true },

  'pages/journal/allList': { title: '查看日志' },
  'pages/journal/detail/detail': { bar: 'navbar', darkText: true },
  'pages/journal/index/index': { bar: 'navbar', darkText: true },
  'pages/journal/monthList': { title: '' },
  'pages/journal/points': { title: '今日要点', bar: 'navbar' },
  'pages/journal/pointsDetail': { title: '今日要点', bar: 'navbar' },
  'pages/journal/proList': { title: '' },
  'pages/journal/proUser': { title: '' },
  'pages/journal/stafflog': { title: '员工日志', bar: 'navbar' },
  'pages/journal/userList': { title: '' },
  'pages/journal/viewlog': { title: '查看日志', bar: 'navbar' },
  'pages/journal/yearList': { title: '' },

  'pages/report/allList': { title: '查看报告' },
  'pages/report/detail/detail': { bar: 'navbar', darkText: true },
  'pages/report/index/index': { bar: 'navbar', darkText: true },
  'pages/report/monthList': { title: '' },
  'pages/report/userList': { title: '' },
  'pages/report/yearList': { title: '' },

  'pages/material/apply/apply': { title: '材料申请' },
  'pages/material/apply/applyDetail': { title: '详情' },
  'pages/material/apply/putStore': { title: '余料入库' },
  'pages/material/apply/sign': { title: '签收' },
  'pages/material/apply/signList': { title: '签收记录' },
  'pages/material/arv/agreeArv': { title: '同意发货' },
  'pages/material/arv/arv': { title: '材料审批' },
  'pages/material/arv/arvDetail': { title: '详情' },
  'pages/material/arv/arvPurchase': { title: '材料采购' },
  'pages/material/identity/apply/apply': { bar: 'kit', darkText: true },
  'pages/material/identity/applycheckout/applycheckout': { bar: 'kit', darkText: true, blank: true },
  'pages/material/identity/delivery/delivery': { bar: 'kit', darkText: true },
  'pages/material/identity/detail/detail': { bar: 'kit', darkText: true },
  'pages/material/identity/purchadd/purchadd': { bar: 'kit', darkText: true },
  'pages/material/identity/purchase/purchase': { bar: 'kit', darkText: true },
  'pages/material/identity/purchcontact/purchcontact': { bar: 'kit', darkText: true },
  'pages/material/identity/purchdetail/purchdetail': { bar: 'kit', darkText: true },
  'pages/material/identity/purcheckout/purcheckout': { bar: 'kit', darkText: true },
  'pages/material/identity/purchorder/purchorder': { bar: 'kit', darkText: true },
  'pages/material/list/detail': { title: '明细' },
  'pages/material/list/list': { title: '材料列表' },
  'pages/material/purchase/agreeArv': { title: '同意' },
  'pages/material/purchase/arv': { title: '入库审批' },
  'pages/material/purchase/arvDetail': { title: '详情' },
  'pages/material/purchase/purchase': { title: '采购申请' },
  'pages/material/purchase/purchaseAdd': { title: '采购' },
  'pages/material/purchase/purchaseDetail': { title: '详情' },
  'pages/material/purchase/purchaseList': { title: '采购列表' },
  'pages/material/purchase/purchaseStore': { title: '采购入库', blank: true },
  'pages/material/putinStore/putinStore': { title: '材料入库' },
  'pages/material/receiving/gysList': { title: '供应商', bar: 'kit' },
  'pages/material/receiving/register/register': { title: '材料管理' },
  'pages/material/scene/sceneList': { title: '现场收料' },
  'pages/material/sceneBuy/buy': { title: '材料采购' },
  'pages/material/sceneBuy/sceneBuy': { title: '现场采购' },
  'pages/material/sceneBuy/scenebuyDetail': { title: '详情' },

  'pages/supplier/register/register': { bar: 'kit', darkText: true },

  'pages/card/device/device': { title: '', bar: 'navbar' },
  'pages/card/materialcard/cardInfo': { title: '', bar: 'navbar' },
  'pages/card/materialcard/materialcard': { title: '', bar: 'navbar' },
  'pages/card/materialcard/record': { title: '', bar: 'navbar' },
  'pages/card/materialcard/used': { title: '', bar: 'navbar' },
  'pages/card/receive/receive': { title: '', bar: 'navbar' },
  'pages/card/receive/statistics': { title: '', bar: 'navbar' },
  'pages/card/shipment/record': { title: '', bar: 'navbar' },
  'pages/card/shipment/shipment': { title: '', bar: 'navbar' },
  'pages/card/shipment/shipmentDetail': { title: '', bar: 'navbar' },
  'pages/card/shipment/used': { title: '', bar: 'navbar' },
  'pages/card/summary/summary': { title: '', bar: 'navbar' },
  'pages/card/supplier/supplier': { title: '', bar: 'navbar' },

  'pages/equip/add/add': { title: '添加设备' },
  'pages/equip/companyList': { title: '查看设备' },
  'pages/equip/cost/cost': { title: '项目列表' },
  'pages/equip/cost/costAdd': { title: '新增' },
  'pages/equip/cost/costAdmin': { title: '--' },
  'pages/equip/detail/detail': { bar: 'kit', darkText: true },
  'pages/equip/equipDetail': { title: '详情' },
  'pages/equip/equipList': { title: '设备列表' },
  'pages/equip/index/index': { title: '设备管理' },
  'pages/equip/list/list': { title: '查看设备' },
  'pages/equip/mvdetail/mvdetail': { bar: 'kit', darkText: true },
  'pages/equip/one/one': { bar: 'kit', darkText: true },
  'pages/equip/product/product': { bar: 'kit', darkText: true },
  'pages/equip/seeCost/costDetail': { title: '--' },
  'pages/equip/seeCost/seeCost': { title: '项目列表' },

  'pages/yield/detail/detail': { bar: 'kit', darkText: true },
  'pages/yield/index/index': { bar: 'kit', darkText: true },
  'pages/yield/list/list': { bar: 'kit', darkText: true },

  'pages/superAdmin/accessLogs': { title: '用户访问日志' },
  'pages/superAdmin/companyDetail': { title: '详情', bar: 'kit' },
  'pages/superAdmin/device/arvDetail': { title: '详情' },
  'pages/superAdmin/device/arvList': { title: '设备审核' },
  'pages/superAdmin/device/buyDevice': { title: '购买设备' },
  'pages/superAdmin/device/buyList': { title: '购买设备列表' },
  'pages/superAdmin/device/leaseDevice': { title: '租赁设备' },
  'pages/superAdmin/device/leaseList': { title: '设备租赁列表' },
  'pages/superAdmin/enterpriseUsers': { title: '用户' },
  'pages/superAdmin/superAdmin': { title: '高级管理' },

  'pages/cost/cost': { title: '费用申请' },
  'pages/cost/costEdit': { title: '费用申请编辑' },
  'pages/cost/costHisDetail': { title: '详情', bar: 'kit' },
  'pages/cost/testcostHisDetail': { title: '测试详情' },

  'pages/invoice/invoice': { title: '发票报销申请' },

  'pages/wages/arvB': { title: '奖金审批', bar: 'kit' },
  'pages/wages/arvBdetail': { title: '详情' },
  'pages/wages/arvW': { title: '工资审批', bar: 'kit' },
  'pages/wages/arvWdetail': { title: '' },
  'pages/wages/wages': { title: '工资管理' },
  'pages/wages/wagesAdetail': { title: '详情' },
  'pages/wages/wagesAstrip': { title: '工资条' },
  'pages/wages/wagesAtable': { title: '详情' },
  'pages/wages/wagesB': { title: '工资管理' },
  'pages/wages/wagesBdetail': { title: '调薪' },
  'pages/wages/wagesBfile': { title: '工资档案' },
  'pages/wages/wagesBgrant': { title: '奖金申请', bar: 'kit' },
  'pages/wages/wagesBgrantDetail': { title: '详情' },
  'pages/wages/wagesBreportForm': { title: '报表' },
  'pages/wages/wagesBset': { title: '定薪' },
  'pages/wages/wagesBupdate': { title: '调薪' },
  'pages/wages/wagesCcount': { title: '工资计算' },
  'pages/wages/wagesCdetail': { title: '详情' },
  'pages/wages/wagesCgrant': { title: '奖金发放', bar: 'kit' },
  'pages/wages/wagesCreportForm': { title: '报表' },
  'pages/wages/wagesCtable': { title: '' },

  'pages/notice/add/add': { title: '发布通知', bar: 'navbar', darkText: true },
  'pages/notice/detail/detail': { bar: 'navbar', darkText: true },
  'pages/notice/index/index': { bar: 'navbar', darkText: true },
  'pages/notice/noticeArv': { title: '公告审批列表', bar: 'kit' },
  'pages/notice/readerList': { title: '已阅列表' },
  'pages/notice/remind/remind': { bar: 'navbar', darkText: true },
  'pages/notice/remind/remindUser': { bar: 'navbar', darkText: true },

  'pages/commercial/commercial': { title: '工程商务沟通记录单', buttons: [{ text: '查看' }] },
  'pages/commercial/commercialDetails': { title: '详情', buttons: [{ text: '编辑' }] },
  'pages/commercial/commercialEdit': { title: '编辑工程商务沟通记录单' },
  'pages/commercial/commercialList': { title: '沟通记录单列表' },
  'pages/commercial/constructionList': { title: '施工情况' },
  'pages/commercial/index': { title: '', bar: 'kit' },

  'pages/contract/contractAdd': { title: '新增合同' },
  'pages/contract/contractDetail': { title: '合同详情' },
  'pages/contract/contractLIst': { title: '' },

  'pages/agreement/agreement': { title: '签署合同' },
  'pages/agreement/approvalDetail': { title: '详情', buttons: [{ text: '查看合同' }] },
  'pages/agreement/details': { title: '合同详情', buttons: [{ text: '查看合同' }] },
  'pages/agreement/signature': { title: '手写签字' },

  'pages/kwel/approval_detail': { title: '详情', blank: true },
  'pages/kwel/commonTables/SubmitList': { title: '', bar: 'none', blank: true },
  'pages/kwel/commonTables/tableList': { title: '', bar: 'none', blank: true },
  'pages/kwel/member': { title: '' },
  'pages/kwel/notice': { title: '消息通知', blank: true },
  'pages/kwel/projectapproval': { title: '项目审批' },
  'pages/kwel/submit_history': { title: '历史记录', blank: true },
  'pages/kwel/todayNews/addNews': { title: '发布今日动态', blank: true },
  'pages/kwel/todayNews/list': { title: '今日动态', bar: 'none', blank: true },
  'pages/kwel/todayNews/newsDetail': { title: '详情', bar: 'none', blank: true },
  'pages/kwel/todayNews/remind': { title: '提醒谁看', blank: true },
} as const satisfies Record<string, PageSettings>

/** What pages are told by whoever opens them; a page that isn't listed needs nothing. */
interface Told {
  'pages/user/approval/approval': { child?: MenuItem[]; noArvnum?: ApprovalCounts }
  'pages/user/approval/builders': { id?: Id; project_id?: Id }
  'pages/user/approval/costArv': { type: 1 | 2; project_id?: Id }
  /** `costType` 1 is what somebody has spent, 2 what a device has cost; `dType` 1 the department's approver, 2 the finance's. */
  'pages/user/approval/costArvDetail': { id: Id; costType: 1 | 2; dType?: Id }
  'pages/user/approval/costArvDetailDevice': { id: Id; costType: 1 | 2; dType?: Id; theOther?: 1 }
  'pages/user/approval/costArvDetailv2': { params: ExpenseParams }
  'pages/user/approval/groupArv': { project_id?: Id }
  'pages/user/approval/groupDetail': { obj?: CompanyApplication }
  'pages/user/approval/laborEntrPreContract': { fileUrl?: string }
  'pages/user/approval/laborEntryArv': { id: Id; company_id?: Id }
  'pages/user/approval/leaveArv': { project_id?: Id }
  'pages/user/approval/leaveArvDetail': { id: Id }
  'pages/user/approval/leaveArvDetailv2': { params: TryDetailParams }
  'pages/user/approval/overtimeArv': { project_id?: Id }
  'pages/user/approval/overtimeArvDetail': { id: Id }
  'pages/user/approval/overtimeArvDetailv2': { params: TryDetailParams }
  'pages/user/approval/patchArv': { project_id?: Id }
  'pages/user/approval/patchArvDetail': { id: Id }
  'pages/user/approval/patchArvDetailv2': { params: TryDetailParams }
  'pages/user/approval/peopleArv': { project_id?: Id; service_id?: Id }
  'pages/user/approval/peopleArvDetail': { order?: PeopleOrder }
  'pages/user/approval/signInArv': { project_id?: Id }
  'pages/user/approval/signInArvOneNew': { userid: Id; username: string; year: string; month: string }
  'pages/user/blacklist/blackAdd': { data?: { name?: string; phone?: string; userid?: string } }
  'pages/user/blacklist/blackDetail': { id: Id }
  'pages/user/cancelLeave/cancelLeave': { id?: Id; project_id?: Id }
  'pages/user/entrymanage/entryManage': { child?: MenuItem[] }
  'pages/user/leave/leaveAddv3': { type: Id; typeName: string; data?: LeaveRow }
  'pages/user/leave/leaveCirculation': { id: Id }
  'pages/user/leave/leaveCirculationv2': { id: Id }
  'pages/user/leave/leaveDestroy': { params: LeaveRow }
  'pages/user/leave/leaveDetail': { id: Id; type?: Id }
  'pages/user/login/exam/detail': { fileUrl?: string }
  /** The exam of a site entry, or without one that of the user's project. */
  'pages/user/login/exam/exam': { paper_id?: Id; entry_id?: Id; company_id?: Id }
  'pages/user/login/exam/result': { passed: 0 | 1; entry_id?: Id; company_id?: Id }
  'pages/user/login/login': { type?: 1 }
  /** Confirms what the form holds, or shows a registration. */
  'pages/user/login/sanCodeReg/confirmInfo': { mode?: 'view'; from?: 'result'; entry_id?: Id; company_id?: Id }
  /** The scanner may also hand over the code's fields one by one. */
  'pages/user/login/sanCodeReg/sanCodeReg': { data?: RcdjPayload }
  'pages/user/mine/mine': { id?: Id }
  'pages/user/mine/setCategory': { userid?: Id }
  'pages/user/overtime/overtimeDetail': { id: Id; type?: Id }
  'pages/user/overtime/overTimev2': { data?: OvertimeRow }
  'pages/user/patch/patch': { data?: SignInCorrection; time?: string }
  'pages/user/patch/patchDetail': { id: Id }
  'pages/user/quickentry/quickEntry': { company_id?: Id; child?: MenuItem[] }
  'pages/user/register/otherReg/otherReg': { info: OtherRegEntry }
  'pages/user/teamSign/attendanceDetail': {
    mode: 'day' | 'month'
    date: string
    worker_user_id: Id
    scope_type?: string
    project_id?: Id
    correct?: 1
  }
  'pages/user/teamSign/endConfirm': { signed_ids: string }
  'pages/user/teamSign/endSelect': { preselect?: Id }
  'pages/user/teamSign/reportDetail': { id: Id }
  'pages/feedback/feedback': { expense_id?: Id }
  'pages/feedback/feedBackDetail': { id: Id }
  'pages/feedback/feedBackList': { type?: 1 }
  'pages/pre': {
    list: { url: string; remark?: string; checked?: boolean }[]
    current?: number
    title?: string
    /** The pictures can be ticked: one, or with a `selecttype` above 0 several. */
    select?: boolean
    selecttype?: number
  }
  'components/vek/Download': { url: string }
  'pages/person/approvalProcessSetting/addBranch': { query: Branch; edit?: Condition }
  'pages/person/approvalProcessSetting/front': { query: SettingsOwner }
  'pages/person/approvalProcessSetting/index': { query: ApprovalSettingsItem & SettingsOwner }
  'pages/person/approvalProcessSetting/setUsers': { query: NodePeople }
  'pages/person/detail/detail': {
    id: Id
    /** 0 for whoever is on the job, 1 for whoever has left. */
    isjob: number
  }
  'pages/person/index/index': { id?: Id; typeID?: Id; auth?: Id; child?: MenuItem[] }
  'pages/person/leaveDetail': PersonPeriod
  'pages/person/leaveOrovertime': { hide?: 1 }
  'pages/person/list/list': { id?: Id; typeid?: Id; auth?: Id }
  'pages/person/overtimeDetail': PersonPeriod
  'pages/person/permissions/permissions': { userId: Id }
  'pages/person/structurev2/addUser': {
    query: {
      identities_id: Id
      /** Of the tree in which somebody is added below the person. */
      template_id?: Id
      person_id?: Id
      node_id: Id
      dep_name?: string
      /** The member to edit; whoever is added has none yet. */
      id?: Id
      org_type: OrgType
      has_holder?: 0 | 1
      is_dept_leader?: 0 | 1
    }
  }
  'pages/person/structurev2/attendance': {
    query: { identities_id: Id; node_id: Id; dep_name?: string; org_type: OrgType; project_id: Id }
  }
  /** Of a department, or of a person. */
  'pages/person/structurev2/permission': {
    query: { identities_id: Id; node_id?: Id; org_self_person_id?: Id; org_type: OrgType }
    name?: string
  }
  'pages/person/structurev2/structure': { project_id?: Id }
  /** `costType` 1 is what somebody has spent, 2 what a device has cost. */
  'pages/cost/costHisDetail': { id: Id; costType: 1 | 2 }
  'pages/cost/testcostHisDetail': { id: Id; costType: 1 | 2 }
  'pages/cost/costEdit': { id: Id }
  'pages/search/index/index': { id?: Id; typeID?: Id; child?: MenuItem[] }
  'pages/search/oneSearchTable': { id?: Id; name?: string; month?: string }
  /** Without an id the user's own month. */
  'pages/search/searchOne': { id?: Id; name?: string; year?: string; month?: string }
  'pages/coordinate/coordinateAdd': { data?: CoordinateRow; type?: 'edit' }
  'pages/officelocation/editLocation': { id: Id }
  'pages/officelocation/locationList': { type?: 'see' | 'edit' }
  'pages/officelocation/officelocation': { child?: MenuItem[] }
  'pages/officelocation/officelocationDetail': { id: Id }
  'pages/project/add/addAndEdit': { id?: Id; isStructure?: 1 }
  /** Who works for a unit, and as what. */
  'pages/project/add/selectGeneral': { list: ContactRow[]; name: string; unit: Id; job: Id; isNew?: 1 }
  'pages/project/capital/capital': { id?: Id }
  'pages/project/capital/newCap': { id: Id }
  /** Of the project. */
  'pages/project/capital/newAddcontract': { id: Id; proname?: string }
  /** Of the contract. */
  'pages/project/capital/newAddsettle': { id: Id }
  /** Of the settlement, as for its payments. */
  'pages/project/capital/invoice': { id: Id }
  'pages/project/capital/addInvoice': { id?: Id; data?: Invoice; backNum?: number }
  'pages/project/capital/seeInovice': { data: Invoice }
  'pages/project/capital/receivableList': { id: Id }
  'pages/project/capital/addReceivable': { id?: Id; params?: Payment; paymentTypeList: string[] }
  'pages/project/projectCost/projectCost': { id: Id; proname?: string }
  'pages/project/projectCost/laborCost': { id: Id; proname?: string }
  'pages/project/projectCost/materialCost': { id: Id; proname?: string }
  'pages/project/projectCost/deviceCost': { id: Id; proname?: string }
  'pages/project/projectCost/businessCost': { id: Id; proname?: string }
  'pages/project/projectCost/otherCost': { id: Id; proname?: string }
  /** A month, as "YYYY-MM". */
  'pages/project/projectCost/otherMonthCost': { id: Id; time: string }
  'pages/project/capital/seeCapital': { id?: Id }
  'pages/project/edit/addBuilding': { addSibling: AddSiblingContext }
  'pages/project/edit/edit': { id: Id }
  'pages/project/edit/floorEdit2': { id: Id; proname?: string }
  'pages/project/edit/seeGeneral': { list: (ContactRow & { job?: string })[] }
  'pages/project/edit/seeProject': { id: Id }
  'pages/project/editList/editList': { id?: Id }
  'pages/project/index/index': { child?: MenuItem[] }
  'pages/project/information': { obj: OtherStaffChoice[]; proid?: Id; see?: 1 }
  'pages/project/list/list': { id?: Id }
  'pages/project/joinDetail': { id: Id; name: string }
  'pages/project/mvone/mvone': { id: Id; name: string }
  'pages/project/one/one': { id: Id; name: string }
  /** The project's runs on the day of a moment. */
  'pages/project/produce/one/one': { proid: Id; time: string }
  'pages/project/produce/produce': { obj: DeviceInProject }
  'pages/project/produce/producejoin': { obj: DeviceInProject }
  'pages/project/receiving/receiving': { obj: DeviceInProject }
  'pages/project/receiving/receivingjoin': { obj: DeviceInProject }
  'pages/project/selectGeneral': { list: ContactRow[]; proid?: Id }
  'pages/project/selectSubItem': {
    part_category_name: string[]
    part_category_value: Id[]
    cate_id: Id
    edit?: string
    see?: string
  }
  'pages/production/accept': { id?: Id; title?: string }
  'pages/production/reportDetail': { id: Id }
  'pages/production/accept2': { id?: Id; title?: string }
  'pages/production/acceptProgressLog': PartAddress
  'pages/production/acceptProgressNegotiation': PartAddress
  'pages/production/exports2': { info: AcceptanceContext }
  'pages/production/preview': { excel_file?: string; params?: object }
  'pages/production/witnessList': { info: AcceptanceContext }
  /** With a `history` it opens there. */
  'pages/project/file/file': { id: Id; title?: string; history?: 1 }
  'pages/journal/index/index': { id?: Id } & Partial<BuildingPart>
  /** A `swiperCurrent` of 1 and the manager's view let nobody change it. */
  'pages/journal/detail/detail': { id: Id; swiperCurrent?: 0 | 1; from?: 'stafflog'; username?: string }
  'pages/journal/monthList': { params: Span; title: string }
  'pages/journal/pointsDetail': { id: Id }
  'pages/journal/proList': { params?: object; title?: string }
  'pages/journal/proUser': { proid: Id; title: string }
  'pages/journal/stafflog': { scope?: string }
  'pages/journal/userList': { params: Span; title: string }
  'pages/journal/yearList': { params: Span; title: string }
  'pages/report/detail/detail': { id: Id }
  'pages/report/index/index': { id?: Id }
  'pages/report/monthList': { params: Span; title: string }
  'pages/report/userList': { params: Span; title: string }
  'pages/report/yearList': { params: Span; title: string }
  'pages/building/archiveList': { id: Id; title: string; cate_id: Id }
  'pages/building/building': { id: Id; title: string; changeSwiper?: Id }
  'pages/building/manageAdd': { data: TypedAddress }
  'pages/building/building2': { id: Id; title: string; cate_id?: Id; building_id?: Id; approval?: 1 }
  'pages/building/buildingList': { id?: Id }
  'pages/formTemplates/customForms': FormAddress
  'pages/formTemplates/witnessRecords': { info: AcceptanceContext }
  'pages/rebarReport/ReportResult': { report: CountReport; name: string }
  /** Whoever only receives it sees neither how it was decided nor by whom. */
  'pages/material/apply/applyDetail': { id: Id; hideStatus?: 1 }
  /** A `status` of 1 opens the history; `num` is what was signed for. */
  'pages/material/apply/putStore': { id: Id; status: 0 | 1; num?: Id } & MaterialNames
  /** `num` is what was sent. */
  'pages/material/apply/sign': DeliveryAddress & { num?: Id } & MaterialNames
  'pages/material/apply/signList': DeliveryAddress & MaterialNames
  'pages/material/arv/agreeArv': { id: Id } & MaterialNames
  /** A `type` of 0 is delivered to the site, all else is bought there. */
  'pages/material/arv/arvDetail': { id: Id; type?: Id }
  'pages/material/arv/arvPurchase': { id: Id; proname?: string; materialtypename?: string; materialtype?: Id; num?: Id }
  /** Of a dispatch, with what is left of it. */
  'pages/material/identity/delivery/delivery': { id: Id; name?: string; mname?: string; num?: Id }
  'pages/material/identity/detail/detail': { id: Id }
  'pages/material/identity/purchcontact/purchcontact': { id: Id; num?: Id }
  'pages/material/identity/purchdetail/purchdetail': { id: Id }
  'pages/material/identity/purcheckout/purcheckout': { id: Id; Company?: string; num?: Id }
  'pages/material/identity/purchorder/purchorder': { id: Id; company?: string; suppplyid: Id; num?: Id }
  'pages/material/list/detail': { id: Id; name: string }
  'pages/material/purchase/purchaseAdd': { item: TaskToBuy }
  'pages/material/purchase/purchaseDetail': { id: Id }
  'pages/material/purchase/agreeArv': { item: MaterialToBuy }
  'pages/material/purchase/arvDetail': { id: Id; type?: Id }
  /** A `status` of 1 opens the history. */
  'pages/material/putinStore/putinStore': { status?: 1 }
  'pages/material/receiving/register/register': { child?: MenuItem[] }
  /** Of a project; of one of its devices, if it has any. */
  'pages/equip/cost/costAdd': { id: Id; deviceid?: string }
  'pages/equip/cost/costAdmin': { id: Id; name: string }
  'pages/equip/detail/detail': DeviceWorkQuery
  'pages/equip/equipDetail': { id: Id }
  'pages/equip/index/index': { child?: MenuItem[] }
  'pages/material/sceneBuy/buy': MaterialOnSite
  'pages/material/sceneBuy/scenebuyDetail': { id: Id }
  /** The company's suppliers, and the one to change. */
  'pages/supplier/register/register': { list: readonly Supplier[]; data?: Supplier }
  /** The role of whoever looks; the device whose tab is open. */
  'pages/equip/list/list': { id?: Id; device?: string }
  'pages/equip/mvdetail/mvdetail': DeviceWorkQuery
  /** `type` is the state of the device. */
  'pages/equip/one/one': { id: string; type: Id }
  'pages/equip/product/product': { obj: DeviceInProject }
  'pages/equip/seeCost/costDetail': { id: Id; name: string }
  'pages/superAdmin/accessLogs': { id: Id; groupid: Id }
  'pages/superAdmin/companyDetail': { id: Id }
  'pages/superAdmin/device/arvDetail': { id: Id }
  'pages/superAdmin/enterpriseUsers': { id: Id }
  'pages/superAdmin/superAdmin': { child?: MenuItem[] }
  'pages/card/materialcard/cardInfo': { project_id: Id; id: Id }
  'pages/card/materialcard/record': { project_id: Id; cardInfo: MaterialCardRow }
  'pages/card/materialcard/used': { project_id: Id; cardInfo: MaterialCardRow }
  'pages/card/receive/statistics': { project_id?: Id }
  'pages/card/shipment/record': CardAtTankParams
  'pages/card/shipment/shipmentDetail': { project_id: Id; device_id: Id }
  'pages/card/shipment/used': CardAtTankParams
  'pages/yield/detail/detail': { type: Id; id: Id; name: string }
  'pages/yield/index/index': { child?: MenuItem[] }
  'pages/yield/list/list': { title: string; index: Id }
  'pages/wages/arvB': { id?: Id; project_id?: Id }
  'pages/wages/arvBdetail': { id: Id }
  'pages/wages/arvW': { project_id?: Id }
  /** `said` names it in a decision. */
  'pages/wages/arvWdetail': { id: Id; userid: Id; said: Id }
  /** `rank` is 0 for staff, 1 for management, 2 for finance. */
  'pages/wages/wages': { rank?: Id; userid?: Id; child?: MenuItem[] }
  'pages/wages/wagesAdetail': { id: Id; name?: string }
  'pages/wages/wagesAstrip': { type?: Id }
  'pages/wages/wagesBdetail': { id: Id; userid: Id }
  'pages/wages/wagesBfile': { id?: Id }
  'pages/wages/wagesBgrantDetail': { id: Id }
  'pages/wages/wagesBset': { id: Id; name?: string }
  'pages/wages/wagesBupdate': { id: Id; name?: string }
  'pages/wages/wagesCdetail': { id: Id }
  'pages/wages/wagesCtable': { id: Id; type: Id }
  /** One to change, or one from which a new one starts. */
  'pages/notice/add/add': { id?: Id; copyId?: Id }
  /** `examine`: by whoever decides about it. */
  'pages/notice/detail/detail': { id?: Id; examine?: 1 }
  'pages/notice/index/index': { isMessage?: 1 }
  'pages/notice/noticeArv': { project_id?: Id }
  'pages/notice/readerList': { id: Id }
  'pages/notice/remind/remind': { chosen: Audience }
  /** The tree to begin with: a project's, or with a `tab` of 1 the company's. */
  'pages/notice/remind/remindUser': { type: 'dept' | 'user'; groups: AudienceGroup[]; project_id?: Id; tab?: 1 }
  'pages/commercial/commercialDetails': { id: Id }
  'pages/commercial/commercialEdit': { id: Id }
  'pages/commercial/index': { child?: MenuItem[] }
  'pages/contract/contractAdd': { type: 'add' | 'edit'; id?: Id }
  /** A `type` of 1 lets one change it. */
  'pages/contract/contractDetail': { id: Id; type: 0 | 1 }
  'pages/contract/contractLIst': { type: 0 | 1 }
  'pages/agreement/agreement': { project_id?: Id }
  /** `stamp`: to see how it is stamped. */
  'pages/agreement/approvalDetail': { id: Id; stamp?: 1 }
  /** A `detailId` of 1 opens the reader's own, a `costType` one that they decide about, `permissions` one to look at. */
  'pages/agreement/details': { id: Id; detailId?: 1; costType?: 1; permissions?: 1 }
  /** With a `type` of 1 the signature agrees to what somebody else has signed. */
  'pages/agreement/signature': { id: Id; type?: 1 }
}

/** The same for an expense; a message that opens it names itself. */
interface ExpenseParams extends Pick<TryDetailParams, 'try_recordid' | 'isApplyUser'> {
  id: Id
  message_id?: Id
}

/** Names a request of a flow, and says from which side it is opened. */
export interface TryDetailParams {
  ID: Id
  try_recordid?: Id
  /** By whoever asked for it. */
  isApplyUser?: boolean
  /** From among those that still wait. */
  isShowBtn?: boolean
  /** 1 where leave can be cancelled. */
  destroySupport?: 0 | 1
  /** The message that has led there. */
  message_id?: Id
}

/** What was asked for, and for which project. */
interface MaterialNames {
  proname?: string
  typename?: string
}

/** Somebody, and the period that a table counts. */
interface PersonPeriod {
  id: Id
  name: string
  dateType: number
  starttime: string
  endtime: string
}

type AllTold = { [R in keyof typeof pageTable]: R extends keyof Told ? Told[R] : Record<string, never> }

declare module '@/kit/pages' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface Routes extends AllTold {}
}
