import type { Id, Numeric } from '@/common/answers'
import type { PageSettings } from '@/kit/pages'
import type { PartAddress } from '@/features/acceptance/progress'
import type { TypedAddress } from '@/features/acceptance/typedBuildings'
import type { MenuItem } from '@/features/account/menu'
import type { CompanyApplication } from '@/features/operator/companyReviews'
import type { ApprovalCounts } from '@/features/approvals/hub'
import type { PeopleOrder } from '@/features/approvals/people'
import type { MaterialCardRow } from '@/features/cards/materialCards'
import type { CardAtTankParams } from '@/features/cards/shipments'
import type { Branch } from '@/features/approvalSettings/condition'
import type { ApprovalSettingsItem, SettingsOwner } from '@/features/approvalSettings/menu'
import type { NodePeople } from '@/features/approvalSettings/nodePeople'
import type { OrgType } from '@/features/organisation/orgNode'
import type { DeviceInProject, DeviceWorkQuery } from '@/features/devices/work'
import type { BuildingPart } from '@/features/journals/journalForm'
import type { Span } from '@/features/journals/archive'
import type { LeaveRow } from '@/features/leave/leaveForm'
import type { OvertimeRow } from '@/features/leave/overtime'
import type { DeliveryAddress } from '@/features/materials/applications'
import type { TaskToBuy } from '@/features/materials/buying'
import type { MaterialOnSite } from '@/features/materials/sitePurchases'
import type { Audience, AudienceGroup } from '@/features/notices/audience'
import type { MaterialToBuy } from '@/features/materials/purchaseRequests'
import type { AddSiblingContext } from '@/features/project/buildings'
import type { ContactRow } from '@/features/project/contacts'
import type { OtherStaffChoice } from '@/features/project/olderProject'
import type { OtherRegEntry } from '@/features/registration/otherRegistrations'
import type { CountReport } from '@/features/sheets/rebarCounting'
import type { AcceptanceContext, FormAddress } from '@/features/sheets/workbook'
import type { SignInCorrection } from '@/features/signIn/corrections'
import type { RcdjPayload } from '@/features/siteEntry/siteCode'
import { firstPages, page } from './firstPages'

/** Every page by its route, letter for letter, with what it is told by whoever opens it and what its window has of its own. */
export const pageTable = {
  ...firstPages,

  'pages/user/approval/approval': page<{ child?: MenuItem[]; noArvnum?: ApprovalCounts }>({ title: '审批' }),
  'pages/user/approval/builders': page<{ id?: Id; project_id?: Id }>({ title: '员工打卡审批', ownBar: true }),
  'pages/user/approval/costArv': page<{ type: 1 | 2; project_id?: Id }>({ title: '费用审批', ownBar: true }),
  /** `costType` 1 is what somebody has spent, 2 what a device has cost; `dType` 1 the department's approver, 2 the finance's. */
  'pages/user/approval/costArvDetail': page<{ id: Id; costType: 1 | 2; dType?: Numeric }>({ title: '详情' }),
  'pages/user/approval/costArvDetailDevice': page<{
    id: Id; costType: 1 | 2; dType?: Numeric; theOther?: 1
  }>({ title: '详情' }),
  'pages/user/approval/costArvDetailv2': page<{ params: ExpenseParams }>({ title: '详情', ownBar: true }),
  'pages/user/approval/groupArv': page<{ project_id?: Id }>({ title: '企业审核' }),
  'pages/user/approval/groupDetail': page<{ obj?: CompanyApplication }>({ title: '详情' }),
  'pages/user/approval/laborEntrPreContract': page<{ fileUrl?: string }>({ title: '合同预览', ownBar: true, public: true }),
  /** Whoever knows the number of a registration reads it all: the app hands it over as a record, out of the address. */
  'pages/user/approval/laborEntryArv': page<{
    entry?: { id: Id; company_id?: Id }; id?: Id; company_id?: Id
  }>({ title: '员工入场审批', ownBar: true }),
  'pages/user/approval/leaveArv': page<{ project_id?: Id }>({ title: '请假审批', ownBar: true }),
  'pages/user/approval/leaveArvDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/user/approval/leaveArvDetailv2': page<{ params: TryDetailParams }>({ title: '详情', ownBar: true }),
  'pages/user/approval/overtimeArv': page<{ project_id?: Id }>({ title: '加班审批', ownBar: true }),
  'pages/user/approval/overtimeArvDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/user/approval/overtimeArvDetailv2': page<{ params: TryDetailParams }>({ title: '详情', ownBar: true }),
  'pages/user/approval/patchArv': page<{ project_id?: Id }>({ title: '补卡审批', ownBar: true }),
  'pages/user/approval/patchArvDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/user/approval/patchArvDetailv2': page<{ params: TryDetailParams }>({ title: '详情', ownBar: true }),
  'pages/user/approval/peopleArv': page<{ project_id?: Id; service_id?: Id }>({ title: '人员审批', ownBar: true }),
  'pages/user/approval/peopleArvDetail': page<{ order?: PeopleOrder }>({ title: '审批详情', ownBar: true }),
  'pages/user/approval/signInArv': page<{ project_id?: Id }>({ title: '签到异常审批' }),
  'pages/user/approval/signInArvOneNew': page<{
    userid: Id; username: string; year: string; month: string
  }>({ title: '' }),
  'pages/user/blacklist/blackAdd': page<{
    data?: { name?: string; phone?: string; userid?: string }
  }>({ title: '添加黑名单' }),
  'pages/user/blacklist/blackDetail': page<{ id: Id }>({ title: '员工信息', ownBar: true }),
  'pages/user/blacklist/blacklist': { title: '黑名单', ownBar: true },
  'pages/user/cancelLeave/cancelLeave': page<{ id?: Id; project_id?: Id }>({ title: '销假审批', ownBar: true }),
  'pages/user/entrymanage/entryManage': page<{ child?: MenuItem[] }>({ title: '入场管理', ownBar: true }),
  'pages/user/entrymanage/entrySafetyManagement': { title: '入场安全管理', ownBar: true },
  'pages/user/forgetpwd/forgetpwd': { title: '', ownBar: true, public: true },
  'pages/user/index/otherIndex': { title: '', blank: true },
  'pages/user/index/superManagerDesc': { title: '超级管理员说明', ownBar: true },
  'pages/user/leave/leave': { title: '请假申请' },
  'pages/user/leave/leaveAddv3': page<{ type: Id; typeName: string; data?: LeaveRow }>({ title: '', ownBar: true }),
  'pages/user/leave/leaveCirculation': page<{ id: Id }>({ title: '销假记录' }),
  'pages/user/leave/leaveCirculationv2': page<{ id: Id }>({ title: '销假记录', ownBar: true }),
  'pages/user/leave/leaveDestroy': page<{ params: LeaveRow }>({ title: '销假申请', ownBar: true }),
  'pages/user/leave/leaveDetail': page<{ id: Id; type?: Numeric }>({ title: '详情', ownBar: true }),
  'pages/user/login/exam/detail': page<{ fileUrl?: string }>({ title: '答题详情', ownBar: true, public: true }),
  /** The exam of a site entry, or without one that of the user's project. */
  'pages/user/login/exam/exam': page<{
    paper_id?: Id; entry_id?: Id; company_id?: Id
  }>({ title: '答题', ownBar: true, public: true }),
  'pages/user/login/exam/result': page<{
    passed: 0 | 1; entry_id?: Id; company_id?: Id
  }>({ title: '查看结果', ownBar: true, public: true }),
  /** Confirms what the form holds, or shows a registration. */
  'pages/user/login/sanCodeReg/confirmInfo': page<{
    mode?: 'view'; from?: 'result'; entry_id?: Id; company_id?: Id
  }>({ title: '查看信息', ownBar: true, public: true }),
  'pages/user/login/sanCodeReg/contractPreview': { title: '合同模板预览及签名', ownBar: true, public: true },
  'pages/user/login/sanCodeReg/result': { title: '结果反馈', ownBar: true, public: true },
  /** The scanner may also hand over the code's fields one by one. */
  'pages/user/login/sanCodeReg/sanCodeReg': page<{
    data?: RcdjPayload
  }>({ title: '劳务班组信息填写', ownBar: true, public: true }),
  'pages/user/login/userManual': { title: '使用手册', ownBar: true, public: true },
  'pages/user/mine/mine': page<{ id?: Id }>({ title: '个人信息', ownBar: true, forNewcomers: true }),
  'pages/user/mine/setCategory': page<{ userid?: Id }>({ title: '设置专业类别', forNewcomers: true }),
  'pages/user/overtime/overtimeDetail': page<{ id: Id; type?: Numeric }>({ title: '详情' }),
  'pages/user/overtime/overTimeList': { title: '加班历史', ownBar: true },
  'pages/user/overtime/overTimev2': page<{ data?: OvertimeRow }>({ title: '加班申请', ownBar: true }),
  'pages/user/patch/patch': page<{ data?: SignInCorrection; time?: string }>({ title: '补卡申请', ownBar: true }),
  'pages/user/patch/patchDetail': page<{ id: Id }>({ title: '补卡详情' }),
  'pages/user/patch/patchList': { title: '补卡历史', ownBar: true },
  'pages/user/quickentry/quickEntry': page<{ company_id?: Id; child?: MenuItem[] }>({ title: '快速入职', ownBar: true }),
  'pages/user/quit/quit': { title: '离职申请', ownBar: true, darkText: true },
  'pages/user/register/next/next': { title: '', ownBar: true, public: true },
  'pages/user/register/otherReg/otherReg': page<{ info: OtherRegEntry }>({ title: '', ownBar: true, public: true }),
  'pages/user/register/staffNext/staffNext': { title: '', ownBar: true, public: true },
  'pages/user/signIn/signIn': { title: '签到', ownBar: true },
  'pages/user/teamSign/attendance': { title: '考勤管理', ownBar: true, refresh: true },
  'pages/user/teamSign/attendanceDetail': page<{
    mode: 'day' | 'month'
    date: string
    worker_user_id: Id
    scope_type?: string
    project_id?: Id
    correct?: 1
  }>({ title: '考勤表', ownBar: true }),
  'pages/user/teamSign/endConfirm': page<{ signed_ids: string }>({ title: '核对工时', ownBar: true }),
  'pages/user/teamSign/endSelect': page<{ preselect?: Id }>({ title: '选择人员', ownBar: true }),
  'pages/user/teamSign/myWorkTime': { title: '我的工时', refresh: true },
  'pages/user/teamSign/report': { title: '工时举报' },
  'pages/user/teamSign/reportDetail': page<{ id: Id }>({ title: '举报详情' }),
  'pages/user/teamSign/reportList': { title: '举报信息', ownBar: true, refresh: true },
  'pages/user/teamSign/teamSign': { title: '工人签到二维码', ownBar: true, refresh: true },
  'pages/user/version/version': { title: '版本更新', ownBar: true, forNewcomers: true },

  'pages/agree/userAgree/userAgree': { title: '服务协议', public: true },
  'pages/agree/userPrivacy/userPrivacy': { title: '隐私政策', public: true },

  'pages/feedback/feedback': page<{ expense_id?: Id }>({ title: '意见反馈', ownBar: true }),
  'pages/feedback/feedBackDetail': page<{ id: Id }>({ title: '反馈详情' }),
  'pages/feedback/feedBackList': page<{ type?: 1 }>({ title: '反馈列表' }),

  'pages/share/share': { title: 'TandrelAPP分享', ownBar: true, darkText: true, public: true },

  'pages/empty': { title: '' },
  'pages/pre': page<{
    list: { url: string; remark?: string; checked?: boolean }[]
    current?: number
    title?: string
    /** The pictures can be ticked: one, or with a `selecttype` above 0 several. */
    select?: boolean
    selecttype?: number
  }>({ title: '预览图片', ownBar: true, barColor: '#000', public: true }),

  'pages/dev/devIndex': { title: '测试', public: true },
  'pages/dev/getLocation': { title: '定位测试', ownBar: true, public: true },
  'pages/dev/scanKitTest': { title: '扫码测试', ownBar: true, public: true },
  'pages/dev/selectCrud': { title: 'Select 增删改', ownBar: true, public: true },
  'pages/dev/uploadTest': { title: '上传测试', ownBar: true, public: true },

  'components/vek/Download': page<{ url: string }>({ public: true }),

  'pages/person/approvalProcessSetting/addBranch': page<{ query: Branch; id?: Id }>({ title: '', ownBar: true }),
  'pages/person/approvalProcessSetting/front': page<{ query: SettingsOwner }>({ title: '审批流程设置', ownBar: true }),
  'pages/person/approvalProcessSetting/index': page<{
    query: ApprovalSettingsItem & SettingsOwner
  }>({ title: '', ownBar: true }),
  'pages/person/approvalProcessSetting/setUsers': page<{ query: NodePeople }>({ title: '', ownBar: true }),
  'pages/person/detail/detail': page<{
    id: Id
    /** 0 for whoever is on the job, 1 for whoever has left. */
    isjob: number
  }>({ title: '员工信息', ownBar: true, darkText: true }),
  'pages/person/index/index': page<{ id?: Id; typeID?: Id; auth?: Numeric; child?: MenuItem[] }>({ title: '人员管理' }),
  'pages/person/leaveDetail': page<PersonPeriod>({ title: '请假统计' }),
  'pages/person/leaveOrovertime': page<{ hide?: 1 }>({ title: '请假/加班统计' }),
  'pages/person/legal/legal': { title: '企业法人管理', ownBar: true },
  'pages/person/list/list': page<{ id?: Id; typeid?: Id; auth?: Numeric }>({ title: '企业员工' }),
  'pages/person/overtimeDetail': page<PersonPeriod>({ title: '加班统计' }),
  'pages/person/permissions/permissions': page<{ userId: Id }>({ title: '权限设置', ownBar: true, darkText: true }),
  'pages/person/structurev2/addUser': page<{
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
  }>({ title: '', ownBar: true }),
  'pages/person/structurev2/attendance': page<{
    query: { identities_id: Id; node_id: Id; dep_name?: string; org_type: OrgType; project_id: Id }
  }>({ title: '考勤设置', ownBar: true }),
  /** Of a department, or of a person. */
  'pages/person/structurev2/permission': page<{
    query: { identities_id: Id; node_id?: Id; org_self_person_id?: Id; org_type: OrgType }
    name?: string
  }>({ title: '权限设置', ownBar: true }),
  'pages/person/structurev2/structure': page<{ project_id?: Id }>({ title: '组织架构', ownBar: true }),
  'pages/person/userlist/userlist': { title: '人员列表', ownBar: true },

  'pages/search/allSearch': { title: '团队考勤表' },
  'pages/search/index/index': page<{ id?: Id; typeID?: Id; child?: MenuItem[] }>({ title: '查询' }),
  'pages/search/oneSearchTable': page<{ id?: Id; name?: string; month?: string }>({ title: '考勤表' }),
  'pages/search/search': { title: '签到查询' },
  /** Without an id the user's own month. */
  'pages/search/searchOne': page<{ id?: Id; name?: string; year?: string; month?: string }>({ title: '签到查询' }),

  'pages/coordinate/coordinateAdd': page<{ place?: string }>({ title: '新增' }),
  'pages/coordinate/coordinateList': { title: '打卡坐标' },

  'pages/officelocation/addLocation': { title: '新建办公地点' },
  'pages/officelocation/editLocation': page<{ id: Id }>({ title: '修改办公地点' }),
  'pages/officelocation/locationList': page<{ type?: 'see' | 'edit' }>({ title: '办公地点列表' }),
  'pages/officelocation/officelocation': page<{ child?: MenuItem[] }>({ title: '办公地点' }),
  'pages/officelocation/officelocationDetail': page<{ id: Id }>({ title: '查看办公地点' }),
  'pages/officelocation/originalLocation': { title: '增加办公地点', buttons: [{ text: '新建', width: '50px' }] },

  'pages/project/add/add': { title: '新建项目' },
  'pages/project/add/addAndEdit': page<{ id?: Id; isStructure?: 1 }>({ title: '', ownBar: true }),
  /** Who works for a unit, and as what. */
  'pages/project/add/selectGeneral': page<{
    list: ContactRow[]; name: string; unit: Id; job: Id; isNew?: 1
  }>({ title: '', ownBar: true }),
  'pages/project/addProType': { title: '新增项目类型' },
  'pages/project/capital/addInvoice': page<{ id: Id; invoice?: Id; backNum?: number }>({ title: '新增发票' }),
  'pages/project/capital/addReceivable': page<{ id: Id; payment?: Id }>({ title: '新增回款' }),
  'pages/project/capital/capital': page<{ id?: Id }>({ title: '项目列表', ownBar: true }),
  /** Of the settlement, as for its payments. */
  'pages/project/capital/invoice': page<{ id: Id }>({ title: '发票列表' }),
  /** Of the project. */
  'pages/project/capital/newAddcontract': page<{ id: Id; proname?: string }>({ title: '合同金额' }),
  /** Of the contract. */
  'pages/project/capital/newAddsettle': page<{ id: Id }>({ title: '结算额' }),
  'pages/project/capital/newCap': page<{ id: Id }>({ title: '资金管理' }),
  'pages/project/capital/receivableList': page<{ id: Id }>({ title: '回款列表' }),
  'pages/project/capital/seeCapital': page<{ id?: Id }>({ title: '查看资金', ownBar: true }),
  'pages/project/capital/seeInovice': page<{ id: Id; invoice: Id }>({ title: '发票详情', ownBar: true }),
  'pages/project/edit/addBuilding': page<{ addSibling: AddSiblingContext }>({ title: '添加部位' }),
  'pages/project/edit/edit': page<{ id: Id }>({ title: '查看编辑项目', ownBar: true }),
  'pages/project/edit/floorEdit2': page<{ id: Id; proname?: string }>({ title: '楼号管理' }),
  'pages/project/edit/seeGeneral': page<{ list: (ContactRow & { job?: string })[] }>({ title: '总包联系人' }),
  'pages/project/edit/seeProject': page<{ id: Id }>({ title: '项目详情', ownBar: true }),
  'pages/project/editList/editList': page<{ id?: Id }>({ title: '项目列表' }),
  /** With a `history` it opens there. */
  'pages/project/file/file': page<{ id: Id; title?: string; history?: 1 }>({ title: '归档验收' }),
  'pages/project/file/fileProList': { title: '项目列表' },
  'pages/project/index/index': page<{ child?: MenuItem[] }>({ title: '项目管理', ownBar: true }),
  'pages/project/information': page<{
    obj: OtherStaffChoice[]; proid?: Id; see?: 1
  }>({ title: '施工单位其他人员', ownBar: true }),
  'pages/project/joinDetail': page<{ id: Id; name: string }>({ title: '', ownBar: true }),
  'pages/project/joinList': { title: '参与项目' },
  'pages/project/list/list': page<{ id?: Id }>({ title: '项目列表', ownBar: true }),
  'pages/project/mvone/mvone': page<{ id: Id; name: string }>({ ownBar: true, darkText: true }),
  'pages/project/one/one': page<{ id: Id; name: string }>({ ownBar: true, darkText: true }),
  /** The project's runs on the day of a moment. */
  'pages/project/produce/one/one': page<{ proid: Id; time: string }>({ title: '详情' }),
  'pages/project/produce/produce': page<{ obj: DeviceInProject }>({ ownBar: true, darkText: true }),
  'pages/project/produce/producejoin': page<{ obj: DeviceInProject }>({ title: '', ownBar: true }),
  'pages/project/projectCost/businessCost': page<{ id: Id; proname?: string }>({ title: '业务成本' }),
  'pages/project/projectCost/deviceCost': page<{ id: Id; proname?: string }>({ title: '机械成本' }),
  'pages/project/projectCost/laborCost': page<{ id: Id; proname?: string }>({ title: '人工成本' }),
  'pages/project/projectCost/materialCost': page<{ id: Id; proname?: string }>({ title: '材料成本' }),
  'pages/project/projectCost/otherCost': page<{ id: Id; proname?: string }>({ title: '其他成本' }),
  /** A month, as "YYYY-MM". */
  'pages/project/projectCost/otherMonthCost': page<{ id: Id; time: string }>({ title: '人工成本' }),
  'pages/project/projectCost/projectCost': page<{ id: Id; proname?: string }>({ title: '项目总成本' }),
  'pages/project/receiving/receiving': page<{ obj: DeviceInProject }>({ ownBar: true, darkText: true }),
  'pages/project/receiving/receivingjoin': page<{ obj: DeviceInProject }>({ title: '', ownBar: true }),
  'pages/project/selectGeneral': page<{ proid?: Id; list?: ContactRow[] }>({ title: '施工单位项目负责人' }),
  'pages/project/selectSubItem': page<{
    part_category_name: string[]
    part_category_value: Id[]
    cate_id: Id
    edit?: string
    see?: string
  }>({ title: '分部分项检验批' }),

  'pages/production/accept': page<{ id?: Id; title?: string }>({ title: '项目验收' }),
  'pages/production/accept2': page<{ id?: Id; title?: string }>({ title: '资料管理' }),
  'pages/production/acceptProgressLog': page<PartAddress>({ title: '进度日志' }),
  'pages/production/acceptProgressNegotiation': page<PartAddress>({ title: '洽商记录' }),
  'pages/production/exports2': page<{ info: AcceptanceContext }>({ title: '查看导出', ownBar: true }),
  'pages/production/preview': page<{ excel_file?: string; params?: object }>({ title: '预览文件' }),
  'pages/production/progress': { title: '生产管理', buttons: [{ text: '上报进度' }] },
  'pages/production/report': { title: '上报进度' },
  'pages/production/reportDetail': page<{ id: Id }>({ title: '--' }),
  'pages/production/witnessList': page<{ info: AcceptanceContext }>({ title: '见证记录' }),

  'pages/building/archiveList': page<{ id: Id; title: string; cate_id: Id }>({ title: '归档列表及流程' }),
  'pages/building/building': page<{ id: Id; title: string; changeSwiper?: Numeric }>({ title: '楼宇管理' }),
  'pages/building/building2': page<{
    id: Id; title: string; cate_id?: Id; building_id?: Id; approval?: 1
  }>({ title: '' }),
  'pages/building/buildingList': page<{ id?: Id }>({ title: '项目列表' }),
  'pages/building/manageAdd': page<{ data: TypedAddress }>({ title: '楼宇管理' }),

  'pages/formTemplates/customForms': page<FormAddress>({ title: '施工资料', ownBar: true }),
  'pages/formTemplates/witnessRecords': page<{ info: AcceptanceContext }>({ title: '' }),

  'pages/rebarReport/RebarReport': { title: 'Ai智能点数', ownBar: true },
  'pages/rebarReport/ReportResult': page<{ report: CountReport; name: string }>({ title: '报告结果', ownBar: true }),

  'pages/matchingmeter/list': { title: '配套用表', ownBar: true, blank: true },

  'pages/journal/allList': { title: '查看日志' },
  /** A `swiperCurrent` of 1 and the manager's view let nobody change it. */
  'pages/journal/detail/detail': page<{
    id: Id; swiperCurrent?: 0 | 1; from?: 'stafflog'; username?: string
  }>({ title: '日志详情', ownBar: true, darkText: true }),
  'pages/journal/index/index': page<{ id?: Id } & Partial<BuildingPart>>({ ownBar: true, darkText: true }),
  'pages/journal/monthList': page<{ params: Span; title: string }>({ title: '' }),
  'pages/journal/points': { title: '今日要点', ownBar: true },
  'pages/journal/pointsDetail': page<{ id: Id }>({ title: '今日要点', ownBar: true }),
  'pages/journal/proList': page<{ params?: object; title?: string }>({ title: '' }),
  'pages/journal/proUser': page<{ proid: Id; title: string }>({ title: '' }),
  'pages/journal/stafflog': page<{ scope?: string }>({ title: '员工日志', ownBar: true }),
  'pages/journal/userList': page<{ params: Span; title: string }>({ title: '' }),
  'pages/journal/viewlog': { title: '查看日志', ownBar: true },
  'pages/journal/yearList': page<{ params: Span; title: string }>({ title: '' }),

  'pages/report/allList': { title: '查看报告' },
  'pages/report/detail/detail': page<{ id: Id }>({ title: '报告详情', ownBar: true, darkText: true }),
  'pages/report/index/index': page<{ id?: Id }>({ ownBar: true, darkText: true }),
  'pages/report/monthList': page<{ params: Span; title: string }>({ title: '' }),
  'pages/report/userList': page<{ params: Span; title: string }>({ title: '' }),
  'pages/report/yearList': page<{ params: Span; title: string }>({ title: '' }),

  'pages/material/apply/apply': { title: '材料申请' },
  /** Whoever only receives it sees neither how it was decided nor by whom. */
  'pages/material/apply/applyDetail': page<{ id: Id; hideStatus?: 1 }>({ title: '详情' }),
  /** A `status` of 1 opens the history; `num` is what was signed for. */
  'pages/material/apply/putStore': page<{ id: Id; status: 0 | 1; num?: Numeric } & MaterialNames>({ title: '余料入库' }),
  /** `num` is what was sent. */
  'pages/material/apply/sign': page<DeliveryAddress & { num?: Numeric } & MaterialNames>({ title: '签收' }),
  'pages/material/apply/signList': page<DeliveryAddress & MaterialNames>({ title: '签收记录' }),
  'pages/material/arv/agreeArv': page<{ id: Id } & MaterialNames>({ title: '同意发货' }),
  'pages/material/arv/arv': { title: '材料审批' },
  /** A `type` of 0 is delivered to the site, all else is bought there. */
  'pages/material/arv/arvDetail': page<{ id: Id; type?: Numeric }>({ title: '详情' }),
  'pages/material/arv/arvPurchase': page<{
    id: Id; proname?: string; materialtypename?: string; materialtype?: Id; num?: Numeric
  }>({ title: '材料采购' }),
  'pages/material/identity/apply/apply': { title: '申请材料调度', ownBar: true, darkText: true },
  'pages/material/identity/applycheckout/applycheckout': { ownBar: true, darkText: true, blank: true },
  /** Of a dispatch, with what is left of it. */
  'pages/material/identity/delivery/delivery': page<{
    id: Id; name?: string; mname?: string; num?: Numeric
  }>({ title: '发货', ownBar: true, darkText: true }),
  'pages/material/identity/detail/detail': page<{ id: Id }>({ title: '详情', ownBar: true, darkText: true }),
  'pages/material/identity/purchadd/purchadd': { title: '材料采购申请', ownBar: true, darkText: true },
  'pages/material/identity/purchase/purchase': { title: '材料采购申请', ownBar: true, darkText: true },
  'pages/material/identity/purchcontact/purchcontact': page<{ id: Id; num?: Numeric }>({ title: '联系材料供应商', ownBar: true, darkText: true }),
  'pages/material/identity/purchdetail/purchdetail': page<{ id: Id }>({ title: '详情', ownBar: true, darkText: true }),
  'pages/material/identity/purcheckout/purcheckout': page<{
    id: Id; Company?: string; num?: Numeric
  }>({ title: '材料验收', ownBar: true, darkText: true }),
  'pages/material/identity/purchorder/purchorder': page<{
    id: Id; company?: string; suppplyid: Id; num?: Numeric
  }>({ title: '材料订购', ownBar: true, darkText: true }),
  'pages/material/list/detail': page<{ id: Id; name: string }>({ title: '明细' }),
  'pages/material/list/list': { title: '材料列表' },
  'pages/material/purchase/agreeArv': page<{ item: MaterialToBuy }>({ title: '同意' }),
  'pages/material/purchase/arv': { title: '入库审批' },
  'pages/material/purchase/arvDetail': page<{ id: Id; type?: Numeric }>({ title: '详情' }),
  'pages/material/purchase/purchase': { title: '采购申请' },
  'pages/material/purchase/purchaseAdd': page<{ item: TaskToBuy }>({ title: '采购' }),
  'pages/material/purchase/purchaseDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/material/purchase/purchaseList': { title: '采购列表' },
  'pages/material/purchase/purchaseStore': { title: '采购入库', blank: true },
  /** A `status` of 1 opens the history. */
  'pages/material/putinStore/putinStore': page<{ status?: 1 }>({ title: '材料入库' }),
  'pages/material/receiving/gysList': { title: '供应商', ownBar: true },
  'pages/material/receiving/register/register': page<{ child?: MenuItem[] }>({ title: '材料管理' }),
  'pages/material/scene/sceneList': { title: '现场收料' },
  'pages/material/sceneBuy/buy': page<MaterialOnSite>({ title: '材料采购' }),
  'pages/material/sceneBuy/sceneBuy': { title: '现场采购' },
  'pages/material/sceneBuy/scenebuyDetail': page<{ id: Id }>({ title: '详情' }),

  'pages/supplier/register/register': page<{ id?: Id }>({ ownBar: true, darkText: true }),

  'pages/card/device/device': { title: '设备管理', ownBar: true },
  'pages/card/materialcard/cardInfo': page<{ project_id: Id; id: Id }>({ title: '卡片信息', ownBar: true }),
  'pages/card/materialcard/materialcard': { title: '材料卡', ownBar: true },
  'pages/card/materialcard/record': page<{ project_id: Id; cardInfo: MaterialCardRow }>({ title: '购料/领料记录', ownBar: true }),
  'pages/card/materialcard/used': page<{ project_id: Id; cardInfo: MaterialCardRow }>({ title: '使用情况', ownBar: true }),
  'pages/card/receive/receive': { title: '项目收料', ownBar: true },
  'pages/card/receive/statistics': page<{ project_id?: Id }>({ title: '收料统计', ownBar: true }),
  'pages/card/shipment/record': page<CardAtTankParams>({ title: '购料/领料记录', ownBar: true }),
  'pages/card/shipment/shipment': { title: '出货量管理', ownBar: true },
  'pages/card/shipment/shipmentDetail': page<{ project_id: Id; device_id: Id }>({ title: '查看详情', ownBar: true }),
  'pages/card/shipment/used': page<CardAtTankParams>({ title: '使用情况', ownBar: true }),
  'pages/card/summary/summary': { title: '统计汇总', ownBar: true },
  'pages/card/supplier/supplier': { title: '供应商管理', ownBar: true },

  'pages/equip/add/add': { title: '添加设备' },
  'pages/equip/companyList': { title: '查看设备' },
  'pages/equip/cost/cost': { title: '项目列表' },
  /** Of a project; of one of its devices, if it has any. */
  'pages/equip/cost/costAdd': page<{ id: Id; deviceid?: string }>({ title: '新增' }),
  'pages/equip/cost/costAdmin': page<{ id: Id; name: string }>({ title: '--' }),
  'pages/equip/detail/detail': page<DeviceWorkQuery>({ ownBar: true, darkText: true }),
  'pages/equip/equipDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/equip/equipList': { title: '设备列表' },
  'pages/equip/index/index': page<{ child?: MenuItem[] }>({ title: '设备管理' }),
  /** The role of whoever looks; the device whose tab is open. */
  'pages/equip/list/list': page<{ id?: Id; device?: string }>({ title: '查看设备' }),
  'pages/equip/mvdetail/mvdetail': page<DeviceWorkQuery>({ ownBar: true, darkText: true }),
  /** `type` is the state of the device. */
  'pages/equip/one/one': page<{ id: string; type: Numeric }>({ ownBar: true, darkText: true }),
  'pages/equip/product/product': page<{ obj: DeviceInProject }>({ ownBar: true, darkText: true }),
  'pages/equip/seeCost/costDetail': page<{ id: Id; name: string }>({ title: '--' }),
  'pages/equip/seeCost/seeCost': { title: '项目列表' },

  'pages/yield/detail/detail': page<{ type: Numeric; id: Id; name: string }>({ ownBar: true, darkText: true }),
  'pages/yield/index/index': page<{ child?: MenuItem[] }>({ title: '产量查询', ownBar: true, darkText: true }),
  'pages/yield/list/list': page<{ title: string; index: Numeric }>({ ownBar: true, darkText: true }),

  'pages/superAdmin/accessLogs': page<{ id: Id; groupid: Id }>({ title: '用户访问日志' }),
  'pages/superAdmin/companyDetail': page<{ id: Id }>({ title: '详情', ownBar: true }),
  'pages/superAdmin/device/arvDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/superAdmin/device/arvList': { title: '设备审核' },
  'pages/superAdmin/device/buyDevice': { title: '购买设备' },
  'pages/superAdmin/device/buyList': { title: '购买设备列表' },
  'pages/superAdmin/device/leaseDevice': { title: '租赁设备' },
  'pages/superAdmin/device/leaseList': { title: '设备租赁列表' },
  'pages/superAdmin/enterpriseUsers': page<{ id: Id }>({ title: '用户' }),
  'pages/superAdmin/superAdmin': page<{ child?: MenuItem[] }>({ title: '高级管理' }),

  'pages/cost/cost': { title: '费用申请' },
  'pages/cost/costEdit': page<{ id: Id }>({ title: '费用申请编辑' }),
  /** `costType` 1 is what somebody has spent, 2 what a device has cost. */
  'pages/cost/costHisDetail': page<{ id: Id; costType: 1 | 2 }>({ title: '详情', ownBar: true }),
  'pages/cost/testcostHisDetail': page<{ id: Id; costType: 1 | 2 }>({ title: '测试详情' }),

  'pages/invoice/invoice': { title: '发票报销申请' },

  'pages/wages/arvB': page<{ id?: Id; project_id?: Id }>({ title: '奖金审批', ownBar: true }),
  'pages/wages/arvBdetail': page<{ id: Id }>({ title: '详情' }),
  'pages/wages/arvW': page<{ project_id?: Id }>({ title: '工资审批', ownBar: true }),
  /** `said` names it in a decision. */
  'pages/wages/arvWdetail': page<{ id: Id; userid: Id; said: Id }>({ title: '' }),
  /** `rank` is 0 for staff, 1 for management, 2 for finance. */
  'pages/wages/wages': page<{ rank?: Numeric; userid?: Id; child?: MenuItem[] }>({ title: '工资管理' }),
  'pages/wages/wagesAdetail': page<{ id: Id; name?: string }>({ title: '详情' }),
  'pages/wages/wagesAstrip': page<{ type?: Numeric }>({ title: '工资条' }),
  'pages/wages/wagesAtable': { title: '详情' },
  'pages/wages/wagesB': { title: '工资管理' },
  'pages/wages/wagesBdetail': page<{ id: Id; userid: Id }>({ title: '调薪' }),
  'pages/wages/wagesBfile': page<{ id?: Id }>({ title: '工资档案' }),
  'pages/wages/wagesBgrant': { title: '奖金申请', ownBar: true },
  'pages/wages/wagesBgrantDetail': page<{ id: Id }>({ title: '详情' }),
  'pages/wages/wagesBreportForm': { title: '报表' },
  'pages/wages/wagesBset': page<{ id: Id; name?: string }>({ title: '定薪' }),
  'pages/wages/wagesBupdate': page<{ id: Id; name?: string }>({ title: '调薪' }),
  'pages/wages/wagesCcount': { title: '工资计算' },
  'pages/wages/wagesCdetail': page<{ id: Id }>({ title: '详情' }),
  'pages/wages/wagesCgrant': { title: '奖金发放', ownBar: true },
  'pages/wages/wagesCreportForm': { title: '报表' },
  'pages/wages/wagesCtable': page<{ id: Id; type: Numeric }>({ title: '' }),

  /** One to change, or one from which a new one starts. */
  'pages/notice/add/add': page<{ id?: Id; copyId?: Id }>({ title: '发布通知', ownBar: true, darkText: true }),
  /** `examine`: by whoever decides about it. */
  'pages/notice/detail/detail': page<{ id?: Id; examine?: 1 }>({ title: '详情', ownBar: true, darkText: true }),
  'pages/notice/index/index': page<{ isMessage?: 1 }>({ title: '通知中心', ownBar: true, darkText: true }),
  'pages/notice/noticeArv': page<{ project_id?: Id }>({ title: '公告审批列表', ownBar: true }),
  'pages/notice/readerList': page<{ id: Id }>({ title: '已阅列表' }),
  'pages/notice/remind/remind': page<{ chosen: Audience }>({ title: '提醒谁看', ownBar: true, darkText: true }),
  /** The tree to begin with: a project's, or with a `tab` of 1 the company's. */
  'pages/notice/remind/remindUser': page<{
    type: 'dept' | 'user'; groups: AudienceGroup[]; project_id?: Id; tab?: 1
  }>({ ownBar: true, darkText: true }),

  'pages/commercial/commercial': { title: '工程商务沟通记录单', buttons: [{ text: '查看' }] },
  'pages/commercial/commercialDetails': page<{ id: Id }>({ title: '详情', buttons: [{ text: '编辑' }] }),
  'pages/commercial/commercialEdit': page<{ id: Id }>({ title: '编辑工程商务沟通记录单' }),
  'pages/commercial/commercialList': { title: '沟通记录单列表' },
  'pages/commercial/constructionList': { title: '施工情况' },
  'pages/commercial/index': page<{ child?: MenuItem[] }>({ title: '商务沟通', ownBar: true }),

  'pages/contract/contractAdd': page<{ type: 'add' | 'edit'; id?: Id }>({ title: '新增合同' }),
  /** A `type` of 1 lets one change it. */
  'pages/contract/contractDetail': page<{ id: Id; type: 0 | 1 }>({ title: '合同详情' }),
  'pages/contract/contractLIst': page<{ type: 0 | 1 }>({ title: '' }),

  'pages/agreement/agreement': page<{ project_id?: Id }>({ title: '签署合同' }),
  /** `stamp`: to see how it is stamped. */
  'pages/agreement/approvalDetail': page<{ id: Id; stamp?: 1 }>({ title: '详情', buttons: [{ text: '查看合同' }] }),
  /** A `detailId` of 1 opens the reader's own, a `costType` one that they decide about, `permissions` one to look at. */
  'pages/agreement/details': page<{
    id: Id; detailId?: 1; costType?: 1; permissions?: 1
  }>({ title: '合同详情', buttons: [{ text: '查看合同' }] }),
  /** With a `type` of 1 the signature agrees to what somebody else has signed. */
  'pages/agreement/signature': page<{ id: Id; type?: 1 }>({ title: '手写签字' }),

  'pages/kwel/approval_detail': { title: '详情', blank: true },
  'pages/kwel/commonTables/SubmitList': { title: '', ownBar: true, blank: true },
  'pages/kwel/commonTables/tableList': { title: '', ownBar: true, blank: true },
  'pages/kwel/member': { title: '' },
  'pages/kwel/notice': { title: '消息通知', blank: true },
  'pages/kwel/projectapproval': { title: '项目审批' },
  'pages/kwel/submit_history': { title: '历史记录', blank: true },
  'pages/kwel/todayNews/addNews': { title: '发布今日动态', blank: true },
  'pages/kwel/todayNews/list': { title: '今日动态', ownBar: true, blank: true },
  'pages/kwel/todayNews/newsDetail': { title: '详情', ownBar: true, blank: true },
  'pages/kwel/todayNews/remind': { title: '提醒谁看', blank: true },
} as const satisfies Record<string, PageSettings>

/** Names an expense, and says from which side it is opened; a message that opens it names itself. */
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

type ToldBy<Entry> = Entry extends { readonly told?: infer Told extends object } ? Told : Record<string, never>
type AllTold = { [R in keyof typeof pageTable]: ToldBy<(typeof pageTable)[R]> }

declare module '@/kit/pages' {
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface Routes extends AllTold {}
}
