/** Who can log in. */
export const accounts = {
  administrator: { phone: '13800000001', password: 'tandrel01', name: '陈志远', shows: '超级管理员：组织架构、人员和审批设置，不参加考勤' },
  manager: { phone: '13800000002', password: 'tandrel02', name: '周敏', shows: '经理：公司和项目两个身份，今天已签到，有待审批的入职' },
  worker: { phone: '13800000003', password: 'tandrel03', name: '李大山', shows: '工人：公司和项目两个身份，今天还没签到' },
  guest: { phone: '13800000004', password: 'tandrel04', name: '吴强', shows: '工人：同时属于第二家公司，今天在班组签到中' },
  leaver: { phone: '13800000005', password: 'tandrel05', name: '赵建军', shows: '已离职：登录时提示申请复职' },
  examinee: { phone: '13800000006', password: 'tandrel06', name: '刘洋', shows: '入职中：待完成安全考试' },
  applicant: { phone: '13800000007', password: 'tandrel07', name: '孙磊', shows: '入职中：待审批' },
  newcomer: { phone: '13800000008', password: 'tandrel08', name: '马俊', shows: '入职中：待管理员审核' },
  stranger: { phone: '13800000009', password: 'tandrel09', name: '林晓雨', shows: '还没有公司' },
  foreman: { phone: '13800000010', password: 'tandrel10', name: '黄国平', shows: '班长：他的签到二维码要求工人签名' },
  financier: { phone: '13800000012', password: 'tandrel12', name: '罗志强', shows: '财务部经理：费用、工资和项目资金' },
  buyer: { phone: '13800000013', password: 'tandrel13', name: '何俊峰', shows: '采购员：在公司采购，在项目收料' },
  operator: { phone: '13800000011', password: 'tandrel11', name: '沈静', shows: '平台运营：审核使用本服务的企业和设备' },
}
