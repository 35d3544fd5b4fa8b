/*
 * Answers the project pages' requests for lists, forms, creation, editing and a company's own
 * project types. A submitted form is turned into facts by read or readOlder, then create or change
 * stores them; showNow and showOlder turn the stored data back into the shape that each generation
 * of forms expects. Name and signRange live on the project itself, nearly everything else in its
 * file under the same id, so both have to be written together. A project number is checked for
 * duplicates before anything is stored.
 */
import { get, paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { companyOf, isEmployed, isManager, userOf } from '../account/people'
import { openOffice, projectsOf, type Project } from '../organisation/organisation'
import { may } from '../organisation/rights'
import { checkWorks, isArchived, plant } from './buildings'
import {
  bodyCategories, commonSpecifications, partCategories, projectCategories, regions, specialties, typeTemplates, unitKinds,
} from './projectCodes'
import {
  editedProject, fileOf, mustEdit, openFile, projectsInState, searchedProjects, seenProject, type Contact, type ProjectFile,
} from './projectFiles'
import { staffChosen } from './projectStaff'

declare module '../../state' {
  interface State { projectTypes: ProjectType[] }
}

/**
 * A type that a company has added for itself. The ready-made typeTemplates are not stored here but
 * put in front of these rows when a list is answered.
 */
interface ProjectType {
  id: number
  companyId: number
  name: string
  specifications: string[]
  processes: { name: string; process: { name: string; is_photo_accept: number }[] }[]
}

/** Projects as two generations of pages know them. */
export const projects: Feature = {
  tables: ['projectTypes'],

  operations: [
    get('v5/project/list', call =>
      paged(listed(call).map(row => ({ ...row, is_yield: fileOf(call.state, { id: row.ID }).mark })), call.params)),
    get('project/list', call => searchedProjects(call).map(project => rowOf(call, project))),
    get('project/modifylist', call => (may(call.state, call.person, 'editProjects') ? listed(call) : [])),
    get('materialdealapply/getall', call => (call.params.has('status') ? projectsInState(call) : searchedProjects(call))
      .map(({ id, name }) => ({ id, prid: id, Name: name, InnCode: fileOf(call.state, { id }).number }))),
    get('project/getproname', call => searchedProjects(call).map(({ id, name }) => ({ id, proname: name }))),

    post('v2/app/project/projectCategory', () => projectCategories.map(({ id, name }) => ({ id, name }))),
    post('v3/app/project/commonParam', () => ({
      unit: unitKinds.map(({ id, name, key, jobs, specialties }) => ({
        id,
        name,
        input_name: key,
        person_category: jobs.map(({ id, name, isRequired }) => ({ id, name, is_require: isRequired ? 1 : 0 })),
        is_engineer_specialty: specialties === 'chosen' ? 1 : 0,
        is_all_engineer_specialty: specialties === 'all' ? 1 : 0,
      })),
      province: regions,
    })),
    post('v3/app/project/commonSpeciality', () => specialties),
    post('v3/app/project/partCategory', () => partCategories),
    post('v4/app/project/ajaxProjectCategory', ({ params }) => {
      // Takes two steps: the project category names its body category, and that one holds the
      // levels and the fields to fill in.
      const body = one(bodyCategories, one(projectCategories, params.number('id')).bodyId)
      return { id: body.id, nav: body.levels, items: body.fields }
    }),
    post('v4/app/project/ajaxProjectBodyData', ({ params }) => {
      const { fields } = one(bodyCategories, params.number('body_category_id'))
      // An empty list counts as one building with nothing typed, which gives an empty answer.
      const [typed = {}] = params.list<Record<string, string>>('floor')
      checkWorks([typed])
      // Repeats just the filled fields, each as its label and the typed value, in the order of the
      // catalogue rather than of the request.
      return fields.filter(({ ename }) => typed[ename]).map(({ name, ename }) => `${name}：${typed[ename]}`)
    }),
    post('v3/app/project/ajaxProjectCategory', ({ params }) => {
      // The id may belong to either catalogue. Project categories are tried first; an id not found
      // there is taken as a body category, and the answer then holds its fields instead of its
      // levels. An id present in both would be read as a project category.
      const id = params.number('id')
      const category = projectCategories.find(category => category.id === id)
      if (!category) return { floor: one(bodyCategories, id).fields, is_use_sub_item_inspection_batch: 0 }
      const { levels, ...body } = one(bodyCategories, category.bodyId)
      return { floor: [{ id: body.id, name: body.name, is_dynamics_append: 1, nav: levels }], is_use_sub_item_inspection_batch: 0 }
    }),

    post('v3/app/project/info', call => showNow(call.state, seenProject(call, 'id'))),
    post('v2/app/project/info', call => showOlder(call, seenProject(call, 'id'))),

    post('v3/app/operateHistoryRecord/pervCreateProjectLog', call => ({ next_inncode: nextNumber(call) })),
    get('project/getinncode', nextNumber),
    post('v2/app/operateHistoryRecord/pervCreateProjectLog', lastCreation),

    post('v3/app/project/addPost', call => {
      // The current form gets a flag, so that it can ask for another number, where the older one
      // gets a refusal. The check stands before create, which would already have stored the
      // project.
      if (isTaken(call)) return { is_reset_code: 1 }
      return { proid: create(call, read(call)).id }
    }),
    post('v3/app/project/update', call => {
      // Refuses callers who cannot see the project or may not edit it, before the number is looked
      // at. Passing the project to isTaken lets it keep its own number.
      const project = editedProject(call, 'id')
      if (isTaken(call, project)) return { is_reset_code: 1 }
      change(call, project, { ...read(call), ...readProgress(call) })
      return { proid: project.id }
    }),

    post('v2/app/project/addPost', call => {
      if (isTaken(call)) throw new Refusal('项目编号已存在，请更换后重新提交')
      const project = create(call, readOlder(call))
      return { proid: project.id, title: project.name }
    }),
    post('v2/app/project/modifyPost', call => {
      const project = editedProject(call, 'id')
      if (isTaken(call, project)) throw new Refusal('项目编号已存在，请更换后重新提交')
      // The present file goes in as the earlier state, since this form does not send everything:
      // the category and the contacts for other jobs are carried over from it.
      change(call, project, { ...readOlder(call, fileOf(call.state, project)), ...readProgress(call) })
    }),
    post('v2/project/updateAgent/:project_id', call => {
      const file = fileOf(call.state, editedProject(call))
      // The sent list replaces the leaders as a whole, so an empty list removes them all while
      // contacts for other jobs stay.
      file.contacts = withLeaders(file.contacts, call.params.list<{ name: string; phone: string }>('agents'))
    }),

    get('project/getmanager', listManagers),
    get('project/getbusiness', listManagers),
    post('v5/org-project-node/managers', listManagers),
    post('v5/org-project-node/archit', call => {
      const project = seenProject(call)
      // An organisationId of 0 means that the project has no office yet. With the condition, a
      // project that already has one does not get a second.
      if (!project.organisationId) openOffice(call.state, project, `${project.name}项目部`)
    }),

    post('v2/workmajortype/getList', call => [...typeTemplates, ...ownTypes(call).map(({ id, name, specifications, processes }) => ({
      id,
      name,
      attr: specifications.map(attr_name => ({ attr_name })),
      project_process: processes.map(({ name, process }) => ({ name, attr_values: process })),
    }))]),
    get('workmajortype/getlist', call => [
      ...typeTemplates.map(({ id, name }) => ({ ID: id, MajorType: name, GroupID: 0 })),
      ...ownTypes(call).map(({ id, name, companyId }) => ({ ID: id, MajorType: name, GroupID: companyId })),
    ]),
    post('v2/workmajortype/getCommonAttr', () => commonSpecifications),
    post('v2/workmajortype/add', call => {
      // Adding a type asks for the same right as editing projects; reading the types does not.
      mustEdit(call)
      const { state, person, params } = call
      state.add(state.projectTypes, {
        companyId: companyOf(state, person).id,
        name: params.text('name'),
        specifications: params.list<string>('attr_name'),
        processes: params.list('project_process'),
      })
    }),
  ],
}

/**
 * The short row of the older lists. Its capitalised keys are what those pages read, and the v5
 * list also takes ID from it to find the project's mark.
 */
const rowOf = ({ state }: MemberCall, project: Project) => ({ ID: project.id, Name: project.name, InnCode: fileOf(state, project).number })
const ownTypes = ({ state, person }: MemberCall) =>
  state.projectTypes.filter(({ companyId }) => companyId === companyOf(state, person).id)
/**
 * Follows both the search text and the status tab, so these lists need a status in the request,
 * with 0 for all.
 */
const listed = (call: MemberCall) => projectsInState(call).map(project => rowOf(call, project))

/**
 * Goes by company and not by what the caller may see, because numbers have to be unique across the
 * whole company.
 */
const companyFiles = ({ state, person }: MemberCall) =>
  projectsOf(state, companyOf(state, person)).map(project => fileOf(state, project))

/**
 * An empty number is never taken, so several projects may go without one. When editing, own is the
 * project itself and is left out of the comparison; when creating it is undefined and every file
 * of the company counts.
 */
const isTaken = (call: MemberCall, own?: Project) => {
  const number = call.params.text('inncode', '')
  return Boolean(number) && companyFiles(call).some(file => file.number === number && file.id !== own?.id)
}

/**
 * Numbers are year, month and a two-digit counter, read as one integer. In March 2025 the floor is
 * 20250300; with 20250301 and 20250302 in use the highest is 20250302 and the answer 20250303. In
 * April the floor 20250400 is higher than both, so counting restarts at 20250401. A file with an
 * empty number counts as 0. Nothing is reserved: two callers can be offered the same number, and
 * isTaken decides when they submit.
 */
function nextNumber(call: MemberCall) {
  const thisMonth = Number(`${call.state.now().format('YYYYMM')}00`)
  return String(Math.max(thisMonth, ...companyFiles(call).map(({ number }) => Number(number))) + 1)
}

/**
 * Collects the employed managers whose company is the caller's own. One user can hold several
 * places there, so the Set keeps a user object that turns up twice from being listed twice.
 */
function listManagers({ state, person }: MemberCall) {
  const users = state.persons
    .filter(other => isManager(other) && isEmployed(state, other) && companyOf(state, other) === companyOf(state, person))
    .map(other => userOf(state, other))
  return [...new Set(users)].map(({ id, name }) => ({ id, username: name }))
}

/** The people of the main contractor who lead the project. */
const LEADERS = unitKinds.find(({ key }) => key === 'firm_b')!.jobs[0]!
/**
 * Drops the present leaders and puts the given ones at the end, leaving contacts for other jobs as
 * they are. It returns a new list and does not touch the one passed in, so the caller has to store
 * the result.
 */
const withLeaders = (contacts: Contact[], leaders: { name: string; phone: string }[]) => [
  ...contacts.filter(({ jobId }) => jobId !== LEADERS.id),
  ...leaders.map(({ name, phone }) => ({ jobId: LEADERS.id, name, phone })),
]

/**
 * What a form may set. The id is excluded because it ties the file to its project; a key that is
 * absent keeps its stored value in change and gets openFile's default in create.
 */
type Facts = Partial<Omit<ProjectFile, 'id'>>

/** What the current form sends. */
function read({ params }: MemberCall): Facts {
  // Built anew from the request, so on an update a unit that was not sent disappears from the file
  // together with its contacts.
  const firms: ProjectFile['firms'] = {}
  const contacts: Contact[] = []
  for (const { key, jobs } of unitKinds) {
    const unit = params.record<{ id: number; person: { id: number; name: string; phone: string }[] }>(key)
    if (!unit) continue
    firms[key] = Number(unit.id)
    for (const { id, name, phone } of unit.person) {
      // Several people for one job arrive in one field, separated by commas, and names and phones
      // are paired by position. Names "A,B" with phones "1" become A with "1" and B with an empty
      // phone.
      const phones = phone.split(',')
      // The job is looked up among the jobs of this very unit, not among those of all units.
      const jobId = one(jobs, Number(id)).id
      // Splitting an empty name would give one nameless contact, hence the condition.
      if (name) contacts.push(...name.split(',').map((name, index) => ({ jobId, name, phone: phones[index] ?? '' })))
    }
  }
  return {
    number: params.text('inncode', ''),
    categoryId: params.number('category_id'),
    regionId: params.number('province_id'),
    specificationId: params.number('acceptance_specification_id'),
    ownUnitId: params.number('own_company_id'),
    specialtyIds: params.numbers('acceptance_category_id', []),
    firms,
    contacts,
  }
}

/** What the older forms send: a firm for each unit, and the leaders of the main contractor. */
function readOlder({ params }: MemberCall, earlier?: ProjectFile): Facts {
  // Names and phones come as two parallel lists here, not joined by commas; a name without a phone
  // at its position gets an empty one.
  const phones = params.list<string>('agent_phone', [])
  const leaders = params.list<string>('agent_name', []).map((name, index) => ({ name, phone: phones[index] ?? '' }))
  // With an earlier file the stored category wins over whatever is sent, while subcontract leaders
  // and the business leader fall back to the stored ones if the request lacks them. Firms, testing
  // body and staff have no such fallback: left out of the request, they end up empty or 0.
  return {
    number: params.text('inncode', ''),
    worksName: params.text('contract_name', ''),
    categoryId: earlier?.categoryId ?? params.number('category_id'),
    firms: Object.fromEntries(unitKinds.filter(({ key }) => params.has(key)).map(({ key }) => [key, params.number(key)])),
    testingBodyId: params.number('measurement_mechanism_id', 0),
    contacts: withLeaders(earlier?.contacts ?? [], leaders),
    subcontractLeaderIds: params.numbers('userids', earlier?.subcontractLeaderIds ?? []),
    businessLeaderId: params.number('business', earlier?.businessLeaderId ?? 0),
    staffIds: params.list<{ project_photographer_id: number[] }>('photographer', []).flatMap(row => row.project_photographer_id),
  }
}

/**
 * Kept apart from the two readers because just the updates send it. A new project gets status 1
 * from openFile and its start from create.
 */
const readProgress = ({ params }: MemberCall): Facts =>
  ({ status: params.number('status'), startsOn: params.text('starttime', ''), endsOn: params.text('endtime', '') })

/**
 * Checks the right, the name and the works before the first write, so a refusal at any of these
 * leaves no project without a file. After that the order is fixed: the file needs the project's
 * id, and plant needs the file.
 */
function create(call: MemberCall, facts: Facts) {
  const { state, person, params } = call
  if (!may(state, person, 'addProjects')) throw new Refusal('您没有新建项目的权限')
  const company = companyOf(state, person)
  const name = nameIn(call)
  const works = params.list<Record<string, string>>('floor', [])
  checkWorks(works)
  const project = state.add<Project>(state.projects, {
    companyId: company.parentId || company.id,
    name,
    address: '',
    position: { longitude: 0, latitude: 0 },
    signRange: params.number('orange', 0),
    needsExam: false,
    organisationId: 0,
  })
  // The start is today's date whatever the facts say, as it follows them in the spread. The
  // creator is noted so that lastCreation can find the file again.
  const file = openFile(state, project, { ...facts, startsOn: state.now().format('YYYY-MM-DD'), createdBy: call.user.id })
  for (const typed of works) plant(state, file, typed)
  return project
}

/**
 * Overwrites just the keys present in facts, so worksName survives an update from the current
 * form, which does not send it. The name is read first, and an empty one is refused before either
 * object changes.
 */
function change(call: MemberCall, project: Project, facts: Facts) {
  Object.assign(project, { name: nameIn(call), signRange: call.params.number('orange', 0) })
  Object.assign(fileOf(call.state, project), facts)
}

/**
 * Trims before testing, so a name of blanks is refused like a missing one.
 */
function nameIn({ params }: MemberCall) {
  const name = params.text('title', '').trim()
  if (!name) throw new Refusal('请输入工程名称')
  return name
}

/**
 * The fields that both generations of the details page share. Each of them spreads this first and
 * adds its own.
 */
const common = (state: State, project: Project) => {
  const file = fileOf(state, project)
  return {
    Name: project.name,
    InnCode: file.number,
    ORange: project.signRange,
    cate_id: file.categoryId,
    body_cate_name: one(bodyCategories, file.bodyId).name,
    Status: file.status,
    StartTime: file.startsOn,
    EndTime: file.endsOn,
    navs: file.levels,
    is_accept: isArchived(state, project) ? 1 : 0,
  }
}

/**
 * The reverse of read: people with the same job are joined again into one name field and one phone
 * field, separated by commas and in the same order, so that the form can send them back unchanged.
 */
function showNow(state: State, project: Project) {
  const { bodyId, regionId, specificationId, specialtyIds, ownUnitId, firms, contacts } = fileOf(state, project)
  // A unit without a firm is answered as an empty list instead of an object. Its key is still
  // there, because the pairs are built from the whole catalogue of units.
  const units = unitKinds.map(({ key, jobs }) => [key, firms[key]
    ? {
        id: firms[key],
        person: jobs.map(({ id }) => {
          const people = contacts.filter(({ jobId }) => jobId === id)
          return { id, name: people.map(({ name }) => name).join(), phone: people.map(({ phone }) => phone).join() }
        }),
      }
    : []])
  return {
    ...common(state, project),
    ID: project.id,
    body_cate_id: bodyId,
    province_id: regionId,
    acceptance_specification_id: specificationId,
    acceptance_category_id: specialtyIds,
    own_company_id: ownUnitId,
    ...Object.fromEntries(units),
  }
}

/**
 * Id 0 or a missing id stands for no firm and gives null rather than a refusal, as units may be
 * left open.
 */
const firmName = (state: State, id = 0) => state.firms.find(firm => firm.id === id)?.name ?? null

/**
 * Yields two keys per unit. For firm_a with a firm these are firm_a with the id and firm_a_name
 * with its name; without one they hold an empty string and null.
 */
const contractOf = (state: State, { firms }: ProjectFile) =>
  Object.fromEntries(unitKinds.flatMap(({ key }) => [[key, firms[key] ?? ''], [`${key}_name`, firmName(state, firms[key])]]))

function showOlder({ state, person }: MemberCall, project: Project) {
  const file = fileOf(state, project)
  // Refers to users, not to their places in a company, so the ids in subcontractLeaderIds and
  // businessLeaderId have to be user ids.
  const named = (id: number) => ({ UserID: id, username: one(state.users, id).name })
  return {
    ...common(state, project),
    contract_name: file.worksName,
    cate_name: one(projectCategories, file.categoryId).name,
    is_manager: may(state, person, 'editProjects') ? 1 : 0,
    contract: contractOf(state, file),
    measurement_mechanism: firmName(state, file.testingBodyId),
    measurement_mechanism_id: file.testingBodyId,
    agent: file.contacts.filter(({ jobId }) => jobId === LEADERS.id).map(({ name, phone }) => ({ name, job: LEADERS.name, phone })),
    groundassign: file.subcontractLeaderIds.map(named),
    business: file.businessLeaderId ? [named(file.businessLeaderId)] : [],
    photographer: staffChosen(state, file),
    part_category_name: [],
    part_category_value: file.partCategoryIds,
  }
}

/** What the user's last new project was given, for the next one to start from. */
function lastCreation(call: MemberCall) {
  const { state, user } = call
  // Takes the last match in the order in which projectsOf lists the company's projects. A user who
  // has created none gets the bare settings.
  const file = companyFiles(call).filter(({ createdBy }) => createdBy === user.id).at(-1)
  const settings = { is_setting_acceptance_category: 1, is_general_contract_company: 1, unsetting_acceptance_category_notice: '' }
  if (!file) return settings
  const names = file.subcontractLeaderIds.map(id => one(state.users, id).name)
  const leaders = file.contacts.filter(({ jobId }) => jobId === LEADERS.id)
  return {
    ...settings,
    title: one(state.projects, file.id).name,
    contract_name: file.worksName,
    userids: file.subcontractLeaderIds,
    userids_name: names,
    business: file.businessLeaderId || '',
    business_name: state.users.find(({ id }) => id === file.businessLeaderId)?.name,
    ...contractOf(state, file),
    measurement_mechanism_id: file.testingBodyId || '',
    measurement_mechanism: firmName(state, file.testingBodyId),
    category_id: file.categoryId,
    category_name: one(projectCategories, file.categoryId).name,
    body_category_id: file.bodyId,
    floor: [{}],
    agent_name: leaders.map(({ name }) => name),
    agent_phone: leaders.map(({ phone }) => phone),
  }
}
