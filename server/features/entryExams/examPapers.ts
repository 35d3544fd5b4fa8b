import { post, Reply, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, type State } from '../../state'
import { readWord } from '../../word'
import { storeFile } from '../account/files'
import { companyOf, isEmployed, seatsOf, type Person } from '../account/people'
import { sendMessage } from '../notices/messages'
import { mayUse, mustUse } from '../organisation/menu'
import { projectsOf, upwards } from '../organisation/organisation'
import { typesOf } from '../quickEntry/labourTemplates'
import { projectsInView } from '../staff/memberProjects'

declare module '../../state' {
  interface State {
    examPapers: ExamPaper[]
    examPlans: ExamPlan[]
  }
}

/** Questions on safety; a paper of company 0 serves everybody. */
interface ExamPaper {
  id: number
  companyId: number
  /** Where it was uploaded. */
  projectId: number
  name: string
  passScore: number
  questions: Question[]
}

interface Question {
  id: number
  question_type: number
  sort: number
  score: number
  content: string
  options: string[]
  right: string[]
}

/** A paper that a project asks newcomers of these trades to pass, or without any everybody else. */
interface ExamPlan {
  id: number
  projectId: number
  paperId: number
  workTypeIds: number[]
  /** Whoever is already below this department must pass it, too; 0 for nobody. */
  forcedNodeId: number
}

const Type = { single: 1, multiple: 2, judge: 3 } as const

/** Written by different people, as papers are. */
const questions = [
  {
    id: 301, question_type: Type.single, sort: 2, score: 20, content: '二、进入施工现场必须佩戴什么？',
    options: ['A、安全帽', 'B、遮阳帽', 'C、草帽'], right: ['A'],
  },
  {
    id: 302, question_type: Type.judge, sort: 1, score: 20, content: '1. 酒后可以进入施工现场作业。',
    options: [], right: ['错'],
  },
  {
    id: 303, question_type: Type.multiple, sort: 3, score: 20, content: '3、高处作业前应检查哪些用品？',
    options: ['A. 安全带', 'B. 防滑鞋', 'C. 手机', 'D. 安全绳'], right: ['A', 'B', 'D'],
  },
  {
    id: 304, question_type: Type.single, sort: 4, score: 20, content: '2.5米深的基坑应当怎样上下？',
    options: ['A,走专用梯道', 'B,攀爬支撑', 'C,直接跳下'], right: ['A'],
  },
  {
    id: 305, question_type: Type.judge, sort: 5, score: 20, content: '发现配电箱漏电，应立即报告并由电工处理。',
    options: ['A.对', 'B.错'], right: ['A'],
  },
]

export const examPapers: Feature = {
  tables: ['examPapers', 'examPlans'],

  seed(state, { contractor, tunnel }) {
    state.add(state.examPapers, { companyId: 0, projectId: 0, name: '通用入场安全考试', passScore: 80, questions })
    const paper = { companyId: contractor.id, projectId: tunnel.id, name: '管廊施工安全考试', passScore: 60, questions: questions.slice(0, 4) }
    state.add(state.examPapers, paper)
  },

  operations: [
    post('v5/exam/entry-plan-list', call => {
      const { state, person, params } = call
      const projects = mayUse(state, person, 'ruchuguanli') ? projectsInView(state, person) : []
      const project = projects.find(({ id }) => id === params.number('project_id', 0))
      return {
        project_list: projects.map(({ id, name }) => ({ project_id: id, name })),
        work_type_list: typesOf(call).map(({ id, name }) => ({ id, name })),
        node_list: state.nodes.filter(({ projectId }) => projectId === project?.id)
          .map(({ id, parentId, name }) => ({ node_id: id, pid: parentId, name })),
        plan: project ? planOf(state, project.id) : [],
      }
    }),

    post('v5/exam/entry-plan-source-list', call => {
      const { state, person, params } = call
      const planned = state.examPlans.filter(({ projectId }) => projectId === params.number('project_id')).map(({ paperId }) => paperId)
      const list = (companyId: number) => state.examPapers.filter(paper => paper.companyId === companyId).map(paper => ({
        id: paper.id,
        name: paper.name,
        project_name: state.projects.find(({ id }) => id === paper.projectId)?.name ?? '',
        pass_score: paper.passScore,
        in_current_project: planned.includes(paper.id) ? 1 : 0,
      }))
      return { platform: list(0), company: list(companyOf(state, person).id) }
    }),

    post('v5/exam/entry-plan-save', call => {
      const { state, params } = call
      const projectId = managedProject(call)
      const paperId = paperIn(call).id
      const known = typesOf(call).map(({ id }) => id)
      const workTypeIds = params.text('work_type_ids', '').split(',').filter(Boolean).map(Number).filter(id => known.includes(id))
      const plan = state.examPlans.find(plan => plan.projectId === projectId && plan.paperId === paperId)
        ?? state.add(state.examPlans, { projectId, paperId, workTypeIds: [], forcedNodeId: 0 })
      plan.workTypeIds = workTypeIds
      if (params.has('force_entered_exam')) {
        plan.forcedNodeId = params.number('force_entered_exam') ? one(state.nodes, params.number('force_scope_node_id')).id : 0
        for (const person of state.persons.filter(person => person.projectId === projectId && isEmployed(state, person))) {
          if (!forcedPapers(state, person, projectId).includes(paperId)) continue
          sendMessage(state, person.id, { type: 63, title: '安全考试', content: '您有一场安全考试需要完成', sendId: paperId })
        }
      }
      return new Reply({ plan: planOf(state, projectId) }, { message: '配置成功' })
    }),

    post('v5/exam/entry-plan-paper-delete', call => {
      const { state } = call
      const projectId = managedProject(call)
      const paper = paperIn(call)
      state.examPlans = state.examPlans.filter(plan => plan.projectId !== projectId || plan.paperId !== paper.id)
      const isUsed = [...state.examPlans, ...state.examAttempts].some(({ paperId }) => paperId === paper.id)
      if (paper.projectId === projectId && !isUsed) state.examPapers.splice(state.examPapers.indexOf(paper), 1)
      return new Reply({ plan: planOf(state, projectId) }, { message: '已删除' })
    }),

    post('v5/exam/paper-upload', async call => {
      const { state, person, params } = call
      const projectId = managedProject(call)
      const file = await storeFile(state, params.file('file'))
      const found = readQuestions(await readWord(file.bytes).catch(() => { throw new Refusal('试卷文件无法读取，请上传 .docx 文件') }))
      if (!found.length) throw new Refusal('试卷中没有识别到题目')
      const { id } = state.add(state.examPapers, {
        companyId: companyOf(state, person).id,
        projectId,
        name: params.text('name'),
        passScore: params.number('pass_score'),
        questions: found.map(question => ({ ...question, id: state.newId() })),
      })
      return { paper_id: id }
    }),
  ],
}

function managedProject(call: MemberCall) {
  const { state, person, params } = call
  mustUse(call, 'ruchuguanli')
  return one(projectsOf(state, companyOf(state, person)), params.number('project_id')).id
}

function paperIn({ state, person, params }: MemberCall) {
  const paper = one(state.examPapers, params.number('paper_id'))
  if (![0, companyOf(state, person).id].includes(paper.companyId)) throw new Refusal('试卷不存在')
  return paper
}

const planOf = (state: State, projectId: number) => state.examPlans.filter(plan => plan.projectId === projectId).flatMap(plan => {
  const paper = one(state.examPapers, plan.paperId)
  const row = {
    paper_id: paper.id,
    paper_name: paper.name,
    pass_score: paper.passScore,
    total_score: paper.questions.reduce((sum, { score }) => sum + score, 0),
    source: !paper.companyId ? 'platform' : paper.projectId === projectId ? 'project' : 'company',
    force_entered_exam: plan.forcedNodeId ? 1 : 0,
    force_scope_node_id: plan.forcedNodeId,
  }
  const types = plan.workTypeIds.flatMap(id => state.labourWorkTypes.find(type => type.id === id) ?? [])
  if (!types.length) return [{ ...row, is_generic: 1 }]
  return types.map(({ id, name }) => ({ ...row, is_generic: 0, work_type_id: id, work_type_name: name }))
})

/** The paper for a trade, else the project's for everybody, else the one that serves all companies. */
export function paperFor(state: State, projectId: number, workType: string) {
  const plans = state.examPlans.filter(plan => plan.projectId === projectId)
  const plan = plans.find(({ workTypeIds }) => state.labourWorkTypes.some(({ id, name }) => workTypeIds.includes(id) && name === workType))
    ?? plans.find(({ workTypeIds }) => !workTypeIds.length)
  return plan ? one(state.examPapers, plan.paperId) : state.examPapers[0]!
}

/** Whether a project has set a paper for those who come for a trade. */
export const hasPaper = (state: State, projectId: number, workType: string) => state.examPlans.some(plan => plan.projectId === projectId
  && (!plan.workTypeIds.length || state.labourWorkTypes.some(({ id, name }) => plan.workTypeIds.includes(id) && name === workType)))

/** What those must pass who are there already. */
export const forcedPapers = (state: State, person: Person, projectId: number) => state.examPlans
  .filter(plan => plan.projectId === projectId && plan.forcedNodeId)
  .filter(({ forcedNodeId }) =>
    seatsOf(state, person).some(({ nodeId }) => [...upwards(state, nodeId)].some(({ id }) => id === forcedNodeId)))
  .map(({ paperId }) => paperId)

/** Each question begins with its number; its options and its answer stand below it. */
function readQuestions(lines: string[]) {
  const found: Omit<Question, 'id'>[] = []
  for (const line of lines) {
    const last = found.at(-1)
    const answer = /^(?:正确)?答案[:：]\s*(.+)$/.exec(line)?.[1]
    if (/^\d+[.、．]/.test(line)) {
      found.push({ question_type: Type.single, sort: found.length + 1, score: 0, content: line, options: [], right: [] })
    } else if (last && answer) {
      last.right = /^[A-Z]+$/.test(answer) ? [...answer] : [answer.trim()]
      if (last.right.length > 1) last.question_type = Type.multiple
      if (!last.options.length) last.question_type = Type.judge
    } else if (last && /^[A-Z][.、．,]/.test(line)) last.options.push(line)
  }
  const asked = found.filter(({ right }) => right.length)
  for (const question of asked) question.score = Math.round(100 / asked.length)
  return asked
}
