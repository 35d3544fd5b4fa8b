import { download, get, post, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, type State } from '../../state'
import { fileUrls } from '../account/files'
import { nameOf } from '../account/people'
import { below, levelNames, nodeOf, show, type BuildingNode } from '../project/buildings'
import { fileOf, mustAccept, projectSeen, projectsInState, seenProject } from '../project/projectFiles'

declare module '../../state' {
  interface State {
    archives: Archive[]
    axisPositions: AxisPosition[]
  }
}

/** What was accepted together. */
interface Archive {
  id: number
  projectId: number
  typeId: number
  /** As they came. */
  facts: Record<(typeof factNames)[number], string>
  documents: ArchiveDocument[]
}

/** Says that one thing was accepted. One that wasn't ticked is kept, and makes no spreadsheet. */
interface ArchiveDocument {
  id: number
  itemId: number
  number: string
  acceptedOn: string
  photographer: string
  photoIds: number[]
  isTicked: boolean
}

/** Between which axes of the drawings a part lies. */
interface AxisPosition {
  id: number
  projectId: number
  nodeId: number
  text: string
}

const factNames = [
  'number', 'unitnumber', 'layernumbers', 'axispos', 'firm_b_name', 'firm_b_username', 'firm_supervision_name',
  'firm_build_name', 'firm_build_username',
] as const

/** What is accepted in each type of work. What will be covered is accepted before (0), the quality of the rest after (1). */
const types = [
  {
    id: 1,
    name: '主体结构',
    items: [
      { id: 11, name: '钢筋隐蔽工程', base: 'YB-GJ-', photos: 2, kind: 0 },
      { id: 12, name: '模板安装检验批', base: 'ZL-MB-', photos: 0, kind: 1 },
    ],
  },
  { id: 2, name: '建筑装饰装修', items: [{ id: 21, name: '抹灰检验批', base: 'ZL-MH-', photos: 0, kind: 1 }] },
]
const items = types.flatMap(type => type.items)

export const archives: Feature = {
  tables: ['archives', 'axisPositions'],

  operations: [
    get('projectsettlement/getprojectall', call => projectsInState(call).map(({ id, name }) =>
      ({ proid: id, Name: name, InnCode: fileOf(call.state, { id }).number }))),

    get('project/acceptance', call => {
      const { state } = call
      const file = fileOf(state, seenProject(call, 'proid'))
      const firm = (id = 0) => state.firms.find(firm => firm.id === id)?.name ?? ''
      const [leader] = file.subcontractLeaderIds
      return {
        contract: {
          firm_b_name: firm(file.firms.firm_b),
          firm_build_name: firm(file.firms.firm_build),
          firm_supervision_name: firm(file.firms.firm_supervision),
        },
        groundassign: leader ? { username: nameOf(state, leader), UserID: leader } : null,
        majortype: below(state, file.id).length ? types.map(({ id, name }) => ({ ID: id, MajorType: name })) : [],
      }
    }),
    post('v2/app/project/majorsubtype', call => {
      const { id: projectId } = seenProject(call)
      const made = documentsOf(call.state, projectId)
      return typeIn(call, 'typeid').items.map(({ id, name, base, photos }) => ({
        ID: id,
        SubTypeName: name,
        FileNameBase: base,
        FileNameNO: String(made.filter(({ itemId }) => itemId === id).length + 1).padStart(3, '0'),
        NeedPhotoNum: photos,
      }))
    }),

    post('v2/app/project/buildingMajorType', call => {
      const { state } = call
      const file = fileOf(state, seenProject(call))
      typeIn(call, 'majortype')
      const showAll = (nodes: BuildingNode[], below: (node: BuildingNode) => object) =>
        nodes.map(node => ({ ...show(state, file, node), ...below(node) }))
      return {
        body: showAll(below(state, file.id), building => ({
          LayerNumber: showAll(below(state, file.id, building.id), floor => ({
            UnitNumber: showAll(below(state, file.id, floor.id), () => ({})),
          })),
        })),
        nav: file.levels,
        body_cate_name: levelNames(file),
        position_name: `${file.levels.at(-1)!.name}位置`,
      }
    }),
    post('v2/app/project/getposition', call => {
      const file = fileOf(call.state, seenProject(call, 'proid'))
      const part = nodeOf(call.state, file, call.params.record<{ id: number }>('body_data')?.id ?? 0)
      return { unitnumber: [{ id: part.id, name: show(call.state, file, part).name }] }
    }),
    post('v2/app/project/getconst', call => {
      const { id } = seenProject(call, 'proid')
      const units = unitsIn(call)
      const stored = units.map(unit => call.state.axisPositions.find(({ projectId, nodeId }) => projectId === id && nodeId === unit.id))
      if (!stored.some(Boolean)) return null
      return {
        ID: stored.find(Boolean)!.id,
        AxisPos: stored.flatMap(position => position?.text || []).join('，'),
        items: stored.map(position => ({ AxisPos: position?.text ?? '' })),
      }
    }),
    post('v2/app/project/addconst', call => {
      mustAccept(call)
      const { state, params } = call
      const file = fileOf(state, seenProject(call, 'proid'))
      const texts = params.list<string>('unitnumbername')
      unitsIn(call).forEach(({ id: nodeId }, index) => {
        nodeOf(state, file, nodeId)
        const known = state.axisPositions.find(position => position.nodeId === nodeId)
        if (known) known.text = texts[index] ?? ''
        else state.add(state.axisPositions, { projectId: file.id, nodeId, text: texts[index] ?? '' })
      })
    }),
    get('project/getimglist', call => {
      const { id } = seenProject(call, 'proid')
      const photos = new Set(documentsOf(call.state, id, typeIn(call, 'typeid').id).flatMap(({ photoIds }) => photoIds))
      return showPhotos(call.state, [...photos])
    }),

    post('project/addexaminedocuments', call => {
      mustAccept(call)
      const archive = call.state.add(call.state.archives, read(call))
      return { detail: archive.documents.filter(({ isTicked }) => isTicked).map(({ id }) => id) }
    }),
    post('project/saveexaminedocuments', call => {
      mustAccept(call)
      const archive = one(call.state.archives, call.params.number('id'))
      projectSeen(call, archive.projectId)
      Object.assign(archive, read(call, archive.id))
    }),
    get('project/examinedocuments', call => ofProject(call.state, seenProject(call).id).map(archive => ({
      ID: archive.id,
      FloorList: titleOf(archive),
      examinemake: archive.documents.filter(({ isTicked }) => isTicked).map(describe),
    })).reverse()),
    get('project/examinedocumentslist', call => {
      const kind = call.params.number('type')
      return ofProject(call.state, seenProject(call).id).flatMap(archive => archive.documents
        .filter(({ itemId, isTicked }) => isTicked && one(items, itemId).kind === kind)
        .map(document => ({ ...describe(document), CheckPosition: archive.facts.axispos }))).reverse()
    }),
    get('project/examinedocumentsone', call => {
      const { facts, ...archive } = one(call.state.archives, call.params.number('id'))
      const project = projectSeen(call, archive.projectId)
      return {
        ProjectID: project.id,
        ProjectName: project.name,
        MajorTypeID: archive.typeId,
        BuildingNO: facts.number,
        FloorList: titleOf({ facts }),
        ConstructionSection: facts.unitnumber,
        ConstructionCompany: facts.firm_b_name,
        ConstructionLeader: facts.firm_b_username,
        SupervisoryCompany: facts.firm_supervision_name,
        SubcontractorsCompany: facts.firm_build_name,
        SubcontractorsLeader: facts.firm_build_username,
        ConstructionSectionAxisPos: facts.axispos,
        examinemake: archive.documents.map(document => ({
          ...describe(document), PhotoPerson: document.photographer, xfile: showPhotos(call.state, document.photoIds),
        })),
      }
    }),

    /** Asked with a signature it says whether there is a spreadsheet, without one it gives it out. */
    download('excel/examinedocuments', async call => {
      const archive = call.state.archives.find(({ documents }) => documents.some(({ id }) => id === call.params.number('id')))
      if (!archive) throw new Refusal('资料不存在')
      projectSeen(call, archive.projectId)
      if (call.params.has('sign')) return null
      const document = one(archive.documents, call.params.number('id'))
      const { SubTypeName, FileNameBase, FileNameNO, CheckDate } = describe(document)
      return sheetFile(`${FileNameBase}${FileNameNO}`, [
        [SubTypeName, FileNameBase + FileNameNO],
        ['部位', archive.facts.axispos],
        ['验收时间', CheckDate],
        ['施工单位', archive.facts.firm_b_name],
      ])
    }),
  ],
}

const typeIn = ({ params }: MemberCall, name: string) => one(types, params.number(name))
const ofProject = (state: State, id: number) => state.archives.filter(({ projectId }) => projectId === id)
const documentsOf = (state: State, projectId: number, typeId?: number) =>
  ofProject(state, projectId).filter(archive => !typeId || archive.typeId === typeId).flatMap(({ documents }) => documents)
const showPhotos = (state: State, ids: number[]) => fileUrls(state, ids).map((save_url, index) => ({ id: ids[index], save_url }))
const titleOf = ({ facts }: Pick<Archive, 'facts'>) => facts.layernumbers || facts.axispos
/** They come back as they were written, which may have been as texts. */
const unitsIn = ({ params }: MemberCall) => params.list<{ id: number | string }>('unitnumber').map(({ id }) => ({ id: Number(id) }))

function describe({ id, itemId, number, acceptedOn }: ArchiveDocument) {
  const { name, base } = one(items, itemId)
  return { ID: id, SubTypeName: name, FileNameBase: base, FileNameNO: number, CheckDate: acceptedOn && `${acceptedOn} 00:00:00` }
}

/** Each list tells one thing of all items, in their order. */
function read(call: MemberCall, own?: number): Omit<Archive, 'id'> {
  const { state, params } = call
  const { id: projectId } = seenProject(call, 'proid')
  const type = typeIn(call, 'typeid')
  const ticks = params.numbers('is_check')
  const others = ofProject(state, projectId).filter(({ id }) => id !== own).flatMap(({ documents }) => documents)
  const documents = params.numbers('subtypeid').map((itemId, index): ArchiveDocument => {
    const textOf = (list: string) => params.list<string | null>(list)[index] ?? ''
    const document = {
      id: state.newId(),
      itemId,
      number: textOf('filenameno'),
      acceptedOn: textOf('acceptance_time'),
      photographer: textOf('photousername'),
      photoIds: textOf('xfileids').split(',').filter(Boolean).map(Number),
      isTicked: ticks[index] === 1,
    }
    const { name, photos } = one(type.items, itemId)
    const isComplete = document.acceptedOn && document.number && fileUrls(state, document.photoIds).length === photos
    if (document.isTicked && !isComplete) throw new Refusal(`${name}信息不完整`)
    const isDouble = others.some(other => other.isTicked && other.itemId === itemId && other.number === document.number)
    if (document.isTicked && isDouble) throw new Refusal('资料编号已存在')
    return document
  })
  if (!documents.some(({ isTicked }) => isTicked)) throw new Refusal('至少选择一个验收类型')
  const facts = Object.fromEntries(factNames.map(name => [name, params.text(name, '')])) as Archive['facts']
  return { projectId, typeId: type.id, documents, facts }
}
