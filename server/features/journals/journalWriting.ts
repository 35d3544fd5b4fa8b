/*
 * Fills the journal form with choices and stores what it sends. Creating and changing both go
 * through read, which checks the request and turns it into the journal's fields. Author, time,
 * readers and parts are not among them: they are set on creation and survive a change. ownJournal
 * guards both opening a journal for change and saving it. The weather answers are fixed values.
 */
import { get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one, TIME } from '../../state'
import { companyOf, seatsOf } from '../account/people'
import type { OrgNode } from '../organisation/organisation'
import { fileOf, seenProject } from '../project/projectFiles'
import { unitKinds } from '../project/projectCodes'
import { projectsInView } from '../staff/memberProjects'
import { describeFiles } from './journalReading'
import { journalTypes, listNames, mayChange, teamPath, textNames, type Journal, type JournalType, type ListName } from './journals'

/**
 * getweather takes the first two entries for day and night, so their order matters there.
 */
const winds = [{ name: '微风', code: '≤3级' }, { name: '和风', code: '4级' }, { name: '清风', code: '5级' }, { name: '强风', code: '6级' }]

/** What the journal form offers, and what it sends. */
export const journalWriting: Feature = {
  operations: [
    get('v5/worklog/project-options', ({ state, person }) => {
      const { name } = companyOf(state, person)
      const projects = projectsInView(state, person).map(project => {
        const { firms } = fileOf(state, project)
        // flatMap removes one level of nesting, hence the double brackets: what remains is a key
        // and value pair for Object.fromEntries. A kind of unit without a firm yields an empty
        // array and no key.
        const units = unitKinds.flatMap(({ key, name: kind }) => {
          const firm = firms[key] ? one(state.firms, firms[key]) : undefined
          return firm ? [[key, { name: firm.name, type_name: key === 'firm_b' ? '总包单位' : kind, logo: firm.logo }]] : []
        })
        return { ID: project.id, Name: project.name, units: Object.fromEntries(units) }
      })
      // ID 0 stands for the company itself, as projectId 0 does in a journal.
      return { company: { ID: 0, Name: name }, projects }
    }),

    get('v5/worklog/team-options', call => {
      const { state, person } = call
      const { id: projectId } = seenProject(call)
      const nodes = state.nodes.filter(node => node.projectId === projectId)
      // Builds a node with everything below it by calling itself for the children. Nodes without a
      // teamKind give the tree its shape but can't be chosen.
      const grow = ({ id, name, teamKind }: OrgNode): object => ({
        id,
        name,
        path: teamKind ? teamPath(state, id) : name,
        selectable: teamKind !== '',
        children: nodes.filter(({ parentId }) => parentId === id).map(grow),
      })
      // The first team of this project in which the caller has a seat is preselected; 0 means that
      // there is none.
      const own = nodes.find(({ id, teamKind }) => teamKind && seatsOf(state, person).some(({ nodeId }) => nodeId === id))
      return { tree: nodes.filter(({ parentId }) => !parentId).map(grow), default_team_node_id: own?.id ?? 0 }
    }),

    get('worklog/getweatherlist', () => ['晴', '多云', '阴', '小雨', '中雨', '大雨', '雨夹雪', '小雪', '雾'].map((Name, Code) => ({ Name, Code }))),
    get('worklog/getwind', () => winds),
    get('worklog/getweather', ({ params }) => {
      // 0 in either coordinate counts as no position. Any other position gets the same weather.
      if (!params.number('longitude') || !params.number('latitude')) throw new Refusal('位置无效')
      return {
        alert: { title: '嘉定区发布寒潮蓝色预警' },
        day_weather: '多云',
        day: { max: '11', min: '4' },
        day_wind: winds[0],
        night_weather: '晴',
        night: { max: '6', min: '1' },
        night_wind: winds[1],
      }
    }),

    post('worklog/logaddpost', call => {
      const { state, person } = call
      // read runs before the journal is added, so a refused request leaves nothing behind. The
      // author is entered as a reader at once and never finds their own journal unread.
      const { id } = state.add<Journal>(state.journals, {
        ...read(call),
        authorId: person.id,
        writtenAt: state.now().format(TIME),
        readBy: [person.id],
        partIds: call.params.has('floor_construction_id') ? [call.params.number('floor_construction_id')] : [],
      })
      return { id }
    }),
    get('worklog/modify', call => {
      const journal = ownJournal(call)
      const { state, origin } = call
      const { type, projectId, writtenAt, areaId, areaName, teamId, day, night, alert, texts, headCount } = journal
      // Uses the names under which the form sends its fields. Minimum and maximum stay separate
      // here, whereas the details join them into one text.
      return {
        id: journal.id,
        type,
        LogTime: writtenAt,
        ProjID: projectId,
        construction_area_id: areaId,
        construction_area: areaName,
        team_node_id: teamId,
        weather_alter: alert,
        Weather: day.name,
        WindForce: day.wind,
        day_min: day.min,
        day_max: day.max,
        WeatherNight: night.name,
        WindForceNight: night.wind,
        night_min: night.min,
        night_max: night.max,
        pre_shift_person_count: headCount ?? null,
        acceptance_status: 0,
        construction_progress_id: 0,
        ...texts,
        ...describeFiles(state, origin, journal),
      }
    }),
    post('worklog/modifypost', call => { Object.assign(ownJournal(call), read(call)) }),
  ],
}

function ownJournal({ state, person, params }: MemberCall) {
  const journal = one(state.journals, params.number('id'))
  // Checked on opening and again on saving: a form opened before midnight can't be saved after it.
  // The author is a person, so the same user in another place is refused too.
  if (!mayChange(state, person, journal)) throw new Refusal('只能修改本人当天的日志')
  return journal
}

/** What a journal of each kind can't do without; of an inspection one of the three. */
const needed: Record<JournalType, [text: (typeof textNames)[number], files: ListName][]> = {
  0: [['Content', 'content_img'], ['MaterialEnter', 'material_enter_img'], ['Question', 'question_img']],
  1: [['talk_content', 'pre_shift_pic']],
  2: [['acceptance_record', 'acceptance_img']],
  3: [['progress_description', 'progress_img']],
}

/**
 * All fields are returned, with defaults for what wasn't sent. A change therefore replaces the
 * earlier contents completely; an omitted text becomes empty and an omitted head count undefined.
 */
function read(call: MemberCall): Omit<Journal, 'id' | 'authorId' | 'writtenAt' | 'readBy' | 'partIds'> {
  const { state, params } = call
  const type = params.number('type') as JournalType
  // The cast above checks nothing at run time; this lookup does. It tests the name, so type 0
  // passes.
  if (!journalTypes[type]) throw new Refusal('日志类型不存在')
  // 0 is kept for the company itself; any other id must be a project that seenProject accepts.
  const projectId = params.number('ProjID') && seenProject(call, 'ProjID').id
  const teamId = params.number('team_node_id', 0)
  // Keeps team and project consistent, also when the project is 0.
  if (teamId && one(state.nodes, teamId).projectId !== projectId) throw new Refusal('负责班组不在该项目')
  const areaId = params.number('construction_area_id', 0)

  const texts = Object.fromEntries(textNames.map(name => [name, params.text(name, '')])) as Journal['texts']
  // Looking up each file makes sure that the journal refers to stored files. A list that wasn't
  // sent becomes empty.
  const files = Object.fromEntries(listNames.map(name => [name, params.list<{ xfilesid: number; content: string }>(name, [])
    .map(({ xfilesid, content }) => ({ fileId: one(state.files, Number(xfilesid)).id, caption: content }))])) as Journal['files']
  // Text and photo must come from the same pair: an inspection with Content but only question_img
  // is refused. Spaces alone don't count as text.
  if (!needed[type].some(([text, list]) => texts[text]?.trim() && files[list]?.length)) throw new Refusal('请填写日志内容并上传照片')

  // Puts the parameter names together, so weather('night') reads night_weather, night_wind,
  // night_min and night_max.
  const weather = (time: 'day' | 'night') => {
    const fact = (name: string) => params.text(`${time}_${name}`, '')
    return { name: fact('weather'), wind: fact('wind'), min: fact('min'), max: fact('max') }
  }
  // Asking whether the count was sent keeps a count of 0 apart from no count.
  return {
    type,
    projectId,
    areaId,
    areaName: params.text('construction_area', ''),
    teamId,
    day: weather('day'),
    night: weather('night'),
    alert: params.text('weather_alter', ''),
    texts,
    files,
    headCount: params.has('pre_shift_person_count') ? params.number('pre_shift_person_count') : undefined,
  }
}
