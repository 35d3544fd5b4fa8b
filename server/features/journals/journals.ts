/*
 * Defines what a journal is, fills the state with samples and holds the rules that the other
 * journal features share: who sees a journal, whose journals count as staff's, who may change one
 * and how it is named in answers. Reading starts from journalsInView, changing is decided by
 * mayChange. Times are text with the date in the first ten characters, so days are compared by
 * cutting and comparing strings. A projectId or teamId of 0 means none, and the functions below
 * test for it before any lookup.
 */
import type { Feature } from '../../feature'
import { newestFirst, one, TIME, type State } from '../../state'
import { keepSample, type StoredFile } from '../account/files'
import { companyOf, isManager, nameOf, seatsOf, type Person } from '../account/people'
import { upwards } from '../organisation/organisation'

declare module '../../state' {
  interface State { journals: Journal[] }
}

/** 1 the talk before the shift, 0 an inspection, 2 an acceptance, 3 progress. */
export type JournalType = 0 | 1 | 2 | 3
export const journalTypes: Record<JournalType, string> = { 1: '班前教育', 0: '日常巡检', 2: '今日验收', 3: '进度上报' }

/**
 * These names are parameters of the form, keys of texts and keys in the answers all at once.
 * Renaming one changes what clients send and receive.
 */
export const textNames = ['Content', 'MaterialEnter', 'Question', 'talk_content', 'acceptance_record', 'progress_description'] as const
type TextName = (typeof textNames)[number]

/** The lists of files under the names of what is sent, and what the answers call them. */
export const fileLists = {
  content_img: 'Substance_pic',
  material_enter_img: 'Finish_pic',
  question_img: 'Question_pic',
  pre_shift_audio: 'Pre_shift_audio',
  pre_shift_pic: 'Pre_shift_pic',
  acceptance_img: 'Acceptance_pic',
  progress_img: 'Progress_pic',
} as const
export type ListName = keyof typeof fileLists
/**
 * Object.keys is typed as plain strings, hence the cast. The order is that of fileLists.
 */
export const listNames = Object.keys(fileLists) as ListName[]

/**
 * Kept as text just as the form sends it; an empty text means that nothing was given.
 */
export interface Weather {
  name: string
  wind: string
  min: string
  max: string
}

/** One day on site, as one person has written it down. */
export interface Journal {
  id: number
  /**
   * A person, not a user: someone with several places writes as the one they are in.
   */
  authorId: number
  type: JournalType
  /** 0 for the company itself. */
  projectId: number
  /**
   * Date and time as text. Both the sorting and the midnight rule depend on this format.
   */
  writtenAt: string
  areaId: number
  /** Kept with the journal: areas are renamed and deleted. */
  areaName: string
  /** A department of the project's tree, or 0. */
  teamId: number
  day: Weather
  night: Weather
  alert: string
  texts: Partial<Record<TextName, string>>
  files: Partial<Record<ListName, { fileId: number; caption: string }[]>>
  /**
   * Absent if nobody was counted, which differs from 0.
   */
  headCount?: number
  /** Persons. */
  readBy: number[]
  /** Parts of buildings whose progress it tells. */
  partIds: number[]
}

export const journals: Feature = {
  tables: ['journals'],

  seed(state, { housing, tunnel, steelCrew, formworkCrew, foremanOnSite, managerOnSite, managerInOffice, buyerOnSite, guestOnSite }) {
    const [rebar, cement, tower] = ['rebar', 'cement', 'building'].map(name => keepSample(state, `site/${name}.svg`)) as
      [StoredFile, StoredFile, StoredFile]
    const recording = keepSample(state, 'pre-shift-talk.wav')
    // Turns a stored file into an entry of a journal's file list; without a caption it gets an
    // empty one.
    const shot = ({ id: fileId }: StoredFile, caption = '') => ({ fileId, caption })

    const day = { name: '多云', wind: '微风（≤3级）', min: '4', max: '11' }
    const night = { name: '晴', wind: '微风（≤3级）', min: '1', max: '6' }
    const place = (projectId: number, name: string) => {
      // The area must have been seeded under exactly this name and project, or taking it apart
      // throws.
      const { id: areaId, name: areaName } = state.siteAreas.find(area => area.projectId === projectId && area.name === name)!
      return { projectId, areaId, areaName }
    }
    const building = { ...place(housing.id, 'A地块1#楼'), teamId: steelCrew.id }
    const garage = { ...place(housing.id, 'B地块地下车库'), teamId: formworkCrew.id }
    const shaft = { ...place(tunnel.id, '3号工作井'), teamId: 0 }

    // Adds a sample journal with common defaults. The spreads come last so that facts can override
    // them: alert, headCount and even writtenAt are set this way. The author is always the first
    // reader; anybody else has to be named in readers, or the journal is unread for them.
    const write = (
      days: number, time: string, author: Person, type: JournalType, where: typeof building,
      facts: Pick<Journal, 'texts' | 'files'> & Partial<Journal>, readers: Person[] = [],
    ) => state.add<Journal>(state.journals, {
      authorId: author.id,
      type,
      writtenAt: `${state.ago(days).slice(0, 10)} ${time}:00`,
      day,
      night,
      alert: '',
      readBy: [author, ...readers].map(({ id }) => id),
      partIds: [],
      ...where,
      ...facts,
    })

    // Two months of it, so that every overview has something to sum up.
    for (const days of [66, 52, 45, 38, 31, 24, 17, 12, 9]) {
      write(days, '17:20', foremanOnSite, 0, building, {
        texts: { Content: '二层墙柱钢筋绑扎\n人员统计：共9人', MaterialEnter: '完成约八成', Question: '' },
        files: { content_img: [shot(rebar, '东侧墙柱')] },
      }, [managerOnSite])
      write(days - 1, '16:40', managerInOffice, 3, shaft, {
        texts: { progress_description: '工作井支护第二道支撑安装完成' }, files: { progress_img: [shot(tower)] },
      })
    }
    write(6, '17:05', guestOnSite, 0, garage, {
      texts: { Content: '地下车库顶板支模', MaterialEnter: '支模架搭设完成', Question: '' },
      files: { material_enter_img: [shot(tower, '支模架'), shot(rebar, '顶板')] },
    })
    // The dates lie far apart, the first of them more than a year back.
    for (const days of [400, 70, 4]) {
      write(days, '15:30', managerOnSite, 2, building, {
        texts: { acceptance_record: '顶板钢筋隐蔽验收，间距和保护层符合要求，同意进入下道工序。' },
        files: { acceptance_img: [shot(rebar, '钢筋间距'), shot(rebar, '保护层垫块')] },
      })
    }
    write(3, '06:50', foremanOnSite, 1, building, {
      texts: { Content: '二层梁板钢筋绑扎', talk_content: '昨天有人没系安全带，今天上架前互相检查，没系的不许上。' },
      files: { pre_shift_audio: [shot(recording)], pre_shift_pic: [shot(tower, '班前集合')] },
      headCount: 12,
    }, [managerOnSite])
    write(2, '17:30', buyerOnSite, 0, garage, {
      texts: { Content: '盘点周转材料\n人员统计：2人+3人=共5人', MaterialEnter: '', Question: '扣件短缺约三百只，已报采购' },
      files: { content_img: [shot(cement), shot(tower)], question_img: [shot(cement, '扣件堆场')] },
      alert: '嘉定区发布大风蓝色预警',
    })
    // No readers are named, so this one is still unread for everybody but its author.
    write(1, '16:50', foremanOnSite, 3, building, {
      texts: { progress_description: '二层梁板钢筋完成，明日上午验收，下午浇筑。' }, files: { progress_img: [shot(rebar, '梁板钢筋')] },
    })
    write(0, '06:45', foremanOnSite, 1, building, {
      texts: { Content: '二层顶板混凝土浇筑', talk_content: '泵管周围不站人，振捣的穿绝缘鞋，夜里降温，收面后马上覆盖。' },
      files: { pre_shift_audio: [shot(recording)], pre_shift_pic: [shot(tower, '班前集合'), shot(tower)] },
      headCount: 14,
      // Never in the future, whenever the server is started.
      writtenAt: state.ago(1, 'hour'),
    })
  },
}

/** The journals of the caller's company, the newest first; on site those of that project. */
export const journalsInView = (state: State, viewer: Person) => newestFirst(
  state.journals.filter(({ authorId, projectId }) => companyOf(state, one(state.persons, authorId)) === companyOf(state, viewer)
    && [0, projectId].includes(viewer.projectId)),
  ({ writtenAt }) => writtenAt,
)

/** Managers look after everybody, foremen after their crew. */
export function isOfStaff(state: State, viewer: Person, { authorId }: Journal) {
  // Comes before the question about managers, so a manager's own journals aren't staff's either.
  if (authorId === viewer.id) return false
  const led = seatsOf(state, viewer).filter(({ isLeader }) => isLeader).map(({ nodeId }) => nodeId)
  const author = one(state.persons, authorId)
  // Climbs from each seat of the author towards the root. Whoever leads a node on the way counts,
  // so the leader of a larger unit also covers the crews beneath it.
  return isManager(viewer) || seatsOf(state, author).some(({ nodeId }) => [...upwards(state, nodeId)].some(({ id }) => led.includes(id)))
}

/** Until midnight the author may change a journal. */
export const mayChange = (state: State, { id }: Person, { authorId, writtenAt }: Journal) =>
  authorId === id && writtenAt.slice(0, 10) === state.now().format(TIME).slice(0, 10)

/** Who and where, as lists and details name it. */
export function describeHead(state: State, { id, type, authorId, projectId, writtenAt, areaName, teamId }: Journal) {
  // The test of teamId keeps a journal without a team from matching a seat whose nodeId is 0. If a
  // team has several leaders, the first is named.
  const leader = state.seats.find(({ nodeId, isLeader }) => teamId && nodeId === teamId && isLeader)
  // A journal of the company itself carries the name of its author's company in place of a
  // project's.
  return {
    ID: id,
    type,
    LogTime: writtenAt,
    Pname: projectId ? one(state.projects, projectId).name : companyOf(state, one(state.persons, authorId)).name,
    username: nameOf(state, authorId),
    construction_area: areaName,
    team_display: teamId ? teamPath(state, teamId) : '',
    team_leader_name: leader ? nameOf(state, leader.personId) : '',
  }
}

/**
 * Goes from the node up to the root, keeps the teams and reverses them, so the largest comes
 * first. A crew 钢筋班 in a team 劳务队 under a department without teamKind gives 劳务队/钢筋班.
 */
export const teamPath = (state: State, nodeId: number) =>
  [...upwards(state, nodeId)].filter(({ teamKind }) => teamKind).reverse().map(({ name }) => name).join('/')
