// @vitest-environment node
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'
import { createCaller } from '../../caller'

const standIn = createStandIn()
const visitor = createCaller(standIn.fetch)
const phone = '13900000001'

beforeEach(() => {
  // The tests register the same phone again and again, which would be refused if accounts outlived
  // a test.
  standIn.reset()
  vi.spyOn(console, 'info').mockReturnValue()
})
afterEach(() => vi.restoreAllMocks())

async function receiveCode(mobile = phone) {
  await visitor.post('user/getcode', { mobile })
  return standIn.smsCode(mobile)
}

const person = { phone, name: '何晴', password: 'secret01', password_confirmation: 'secret01' }
/**
 * The fields given come last and so override the person's own, which lets a test spoil a single
 * value.
 */
const register = (fields: object) => visitor.post('v5/app/user/register', { ...person, ...fields })

const company = {
  register_type: 'enterprise', company: '上海新筑建设有限公司', credit: '91310114MA1NEW0001', email: '',
  enterprise_nature_id: 1, project_engineer_specialty_id: [2, 3], template_id: 1,
}

test('a company starts with its template and an administrator, and nothing is left of refused attempts', async () => {
  const code = await receiveCode()
  const companies = standIn.state.companies.length
  // Each entry spoils one field of a valid registration and names the refusal expected for it.
  // Template 2, for example, is not among the templates 1 and 3 that nature 1 allows.
  const refused = [
    [{ code: '000000' }, '验证码错误'],
    [{ password_confirmation: 'secret02' }, '两次输入的密码不一致'],
    [{ template_id: 2 }, '所选企业分类不能使用该组织架构模板'],
    [{ credit: standIn.state.companies[0]!.code }, '该信用代码已注册'],
    [{ phone: accounts.worker.phone }, '该手机号已注册，请直接登录'],
  ] as const
  for (const [fault, message] of refused) {
    expect(await register({ ...company, code, ...fault })).toEqual({ status: 1001, message })
  }
  // Refused attempts must not leave a company behind.
  expect(standIn.state.companies).toHaveLength(companies)

  // The same code still works after all the refusals, because it is removed only once the
  // registration has gone through.
  expect(await register({ ...company, code })).toMatchObject({ status: 1000 })
  const login = { mobile: phone, password: person.password, app_version: 2 }
  expect(await visitor.post('user/loginpost', login)).toMatchObject({ status: 1000 })
  const { data } = await standIn.as(phone).get<{ groupid: number }>('user/getinfo')
  expect(data).toMatchObject({ groupname: company.company, TypeID: 1, dname: company.company })
  const departments = await visitor.get('v5/group/department', { id: data.groupid })
  // The empty objects matter: toMatchObject compares the length of arrays, so they require exactly
  // four departments, as template 1 has.
  expect(departments.data).toMatchObject([{ name: company.company, children: [{ name: '总经办' }, { name: '工程部' }, {}, {}] }])
})

test('an employee waits for the administrator, who takes them on or not', async () => {
  // The two companies differ in type: the first one's people must name a project, the second one's
  // need not.
  const [contractor, labour] = standIn.state.companies
  const node = standIn.state.nodes.find(({ companyId }) => companyId === labour!.id)!
  const employee = { register_type: 'employee', is_new: 1, bind_type: 1, department_id: node.id, position_id: 2 }

  expect(await register({ ...employee, bind_id: contractor!.id, code: await receiveCode() })).toEqual({ status: 1001, message: '请选择项目' })
  // The refusal before left the code unused, so it is read again and no new one is requested.
  expect(await register({ ...employee, bind_id: labour!.id, code: standIn.smsCode(phone) })).toMatchObject({ status: 1000 })
  const record = () => standIn.as(phone).get('user/getinfo')
  expect(await record()).toMatchObject({ data: { groupname: labour!.name, labor_entry_pending: 4 } })
  standIn.decideEntry(phone, true)
  expect(await record()).toMatchObject({ data: { groupname: labour!.name, labor_entry_pending: 0 } })

  const other = { phone: '13900000002', code: await receiveCode('13900000002') }
  await register({ ...employee, ...other, bind_id: labour!.id })
  // Turning somebody down leaves them their account, but without a company.
  standIn.decideEntry(other.phone, false)
  expect(await standIn.as(other.phone).get('user/getinfo')).toMatchObject({ data: { has_company: 0 } })
})

// Each row has the type, the field that carries the name, and the company name expected
// afterwards. An individual founds nothing and so has none.
test.each([
  ['department', { department_name: '钢结构分部' }, '钢结构分部'],
  ['work_group', { work_group_name: '防汛工作组' }, '防汛工作组'],
  ['teams', { team_name: '测量团队' }, '测量团队'],
  ['custom_identity', { custom_name: '联营点' }, '联营点'],
  ['individual', {}, undefined],
])('the first of a new %s has it as their company', async (register_type, name, groupname) => {
  expect(await register({ register_type, groupid: '', ...name, code: await receiveCode() })).toMatchObject({ status: 1000 })
  expect((await standIn.as(phone).get<{ groupname?: string }>('user/getinfo')).data.groupname).toBe(groupname)
})
