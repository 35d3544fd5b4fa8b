import { download, paged, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { one } from '../../state'
import { sheetFile } from '../../sheet'
import { keepSample } from '../account/files'
import { nameOf } from '../account/people'
import { mustUse } from '../organisation/menu'
import { addNumber } from '../project/buildings'
import { seenProject } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'

declare module '../../state' {
  interface State {
    siteCodes: SiteCode[]
    communications: Communication[]
  }
}

/** A building, part or floor, as business records name it. */
interface SiteCode {
  id: number
  projectId: number
  kind: 'building' | 'part' | 'floor'
  name: string
}

/** What was talked about with the client of a project. */
interface Communication {
  id: number
  projectId: number
  code: string
  writerId: number
  writtenOn: string
  entries: Entry[]
}

interface Entry {
  id: number
  buildings: Place[]
  parts: Place[]
  floors: Place[]
  content: string
  photos: { fileId: number; caption: string }[]
}

interface Place {
  id: number
  name: string
  sort: number
}

/** As forms send an entry. */
interface SentEntry {
  id?: number
  build_number: Place[]
  place_number: Place[]
  floor_number: Place[]
  content?: string
  xfileid: { xfileid: number; tag?: string }[]
}

export const communications: Feature = {
  tables: ['siteCodes', 'communications'],

  seed(state, { housing, managerOnSite }) {
    const names = {
      building: ['1#楼', '2#楼', '3#楼', '地下车库'],
      part: ['墙柱', '梁板', '楼梯间', '外立面'],
      floor: ['地下一层', '一层', '二层', '三层', '屋面层'],
    }
    const codes = Object.entries(names).map(([kind, list]) => list.map(name =>
      state.add(state.siteCodes, { projectId: housing.id, kind: kind as SiteCode['kind'], name })))
    const [buildings, parts, floors] = codes.map(list => list.map(placeOf)) as [Place[], Place[], Place[]]
    const photo = keepSample(state, 'site/building.svg').id
    for (let number = 1; number <= 12; number++) {
      state.add(state.communications, {
        projectId: housing.id,
        code: codeOf(number),
        writerId: managerOnSite.id,
        writtenOn: state.ago(40 - number * 3).slice(0, 10),
        entries: [{
          id: state.newId(),
          buildings: buildings.slice(0, number % 3 + 1),
          parts: parts.slice(number % 3, number % 3 + 1),
          floors: floors.slice(1, 3),
          content: '甲方要求梁底加设一道挂网，工程量按实际面积签证。',
          photos: number % 2 ? [] : [{ fileId: photo, caption: '现场确认' }],
        }, {
          id: state.newId(), buildings: buildings.slice(3), parts: [], floors: [], content: '车库坡道排水沟改为成品线性沟，差价另行报审。', photos: [],
        }],
      })
    }
  },

  operations: [
    post('v2/projectConstruct/buildFloorUnitNumber', call => {
      const { state } = call
      const { id } = seenProject(call)
      const codes = (kind: SiteCode['kind']) =>
        state.siteCodes.filter(code => code.projectId === id && code.kind === kind).map(placeOf)
      return {
        code: codeOf(state.communications.filter(({ projectId }) => projectId === id).length + 1),
        building_code: codes('building'),
        unit_number: codes('part'),
        floor_code: codes('floor'),
      }
    }),
    post('v2/app/project/addBuildingNumber', call => {
      addNumber(call)
      addCode(call, 'building')
    }),
    // Pages that accept buildings add a floor to one building and a section to one floor.
    post('v2/app/project/addUnitNumber', call => (call.params.has('layer_number')
      ? addNumber(call, 'building_number', 'layer_number') : addCode(call, 'part'))),
    post('v2/app/project/addFloorNumber', call => (call.params.has('unit_number')
      ? addCode(call, 'floor') : addNumber(call, 'building_number'))),

    post('v2/projectConstruct/list', call => paged(recordsFor(call).reverse().map(({ id, projectId, code, writtenOn }) => ({
      id, name: one(call.state.projects, projectId).name, code, create_date: writtenOn,
    })), call.params)),
    post('v2/projectConstruct/show/:id', call => {
      const { state, origin } = call
      const { id, projectId, code, writerId, writtenOn, entries } = named(call)
      const urlOf = (fileId: number) => origin + one(state.files, fileId).url
      return {
        id,
        project_id: projectId,
        project_name: one(state.projects, projectId).name,
        code,
        assign_username: nameOf(state, writerId),
        business_username: nameOf(state, writerId),
        create_data: writtenOn,
        records: entries.map(({ id, buildings, parts, floors, content, photos }) => ({
          id,
          build_number: textOf(buildings),
          build_numbers: buildings,
          place_number: textOf(parts),
          place_numbers: parts,
          floor_number: textOf(floors),
          floor_numbers: floors,
          content,
          xfiles: photos.map(({ fileId, caption }) => ({ xfileid: fileId, url: one(state.files, fileId).url, tag: caption })),
          xfile: photos.map(({ fileId, caption }) => ({ thumb_url: urlOf(fileId), tag: caption })),
        })),
      }
    }),
    post('v2/projectConstruct/store', call => {
      mustUse(call, 'shangwugoutong')
      const { state, person, params } = call
      const { id: projectId } = seenProject(call)
      const code = params.text('code')
      if (state.communications.some(other => other.projectId === projectId && other.code === code)) throw new Refusal('编号已存在，请重新获取')
      state.add(state.communications, {
        projectId, code, writerId: person.id, writtenOn: state.now().format('YYYY-MM-DD'), entries: readEntries(call),
      })
    }),
    post('v2/projectConstruct/update/:id', call => {
      const record = named(call)
      const sent = readEntries(call)
      const isKnown = ({ id }: Entry) => record.entries.some(entry => entry.id === id)
      // Deletions come apart.
      const kept = record.entries.map(entry => sent.find(({ id }) => id === entry.id) ?? entry)
      record.entries = [...kept, ...sent.filter(entry => !isKnown(entry))]
    }),
    post('v2/projectConstruct/destroy/:id', call => {
      const record = one(recordsFor(call), call.params.number('project_construct_id'))
      const entry = one(record.entries, call.params.number('id'))
      if (record.entries.length === 1) throw new Refusal('至少要有一条对接记录')
      record.entries = record.entries.filter(other => other !== entry)
    }),

    download('v2/projectConstruct/downloadExcelFile/:id', call => {
      const { code, entries } = named(call)
      const ids = call.params.text('record_id').split(',').map(Number)
      return sheetFile(`商务沟通记录${code}`, [
        ['楼号', '部位', '层号', '详细做法'],
        ...entries.filter(({ id }) => ids.includes(id)).map(({ buildings, parts, floors, content }) =>
          [...[buildings, parts, floors].map(textOf), content]),
      ])
    }),
  ],
}

const codeOf = (number: number) => String(number).padStart(3, '0')
const placeOf = ({ id, name }: SiteCode): Place => ({ id, name, sort: id })
const textOf = (places: Place[]) => places.map(({ name }) => name).join('，')

/** Of the projects that the caller sees. */
function recordsFor(call: MemberCall) {
  mustUse(call, 'shangwugoutong')
  const { state, person } = call
  const ids = projectsInView(state, person).map(({ id }) => id)
  return state.communications.filter(({ projectId }) => ids.includes(projectId))
}

const named = (call: MemberCall) => one(recordsFor(call), call.params.number('id'))

function addCode(call: MemberCall, kind: SiteCode['kind']) {
  const { state, params } = call
  const { id: projectId } = seenProject(call, 'proid')
  const name = params.text('number').trim()
  if (state.siteCodes.some(code => code.projectId === projectId && code.kind === kind && code.name === name)) throw new Refusal('该名称已存在')
  state.add(state.siteCodes, { projectId, kind, name })
}

const readEntries = ({ state, params }: MemberCall): Entry[] => params.list<SentEntry>('records').map(entry => ({
  id: entry.id ? Number(entry.id) : state.newId(),
  buildings: entry.build_number,
  parts: entry.place_number,
  floors: entry.floor_number,
  content: entry.content ?? '',
  photos: entry.xfileid.map(({ xfileid, tag = '' }) => ({ fileId: one(state.files, Number(xfileid)).id, caption: tag })),
}))
