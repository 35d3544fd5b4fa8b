/*
 * Offers summaries of half a day's journals, as a list and one by one. A stored row holds just the
 * project, team, day and half; title and time are derived from it, and the content is collected
 * from the journals at each request. A journal that is changed afterwards therefore shows up in
 * the summary without any update here.
 */
import { get, paged, type Feature } from '../../feature'
import { one, type State } from '../../state'
import { nameOf } from '../account/people'
import { projectsInView } from '../staff/memberProjects'
import { journalTypes, teamPath } from './journals'

declare module '../../state' {
  interface State { dailyPoints: DailyPoints[] }
}

/** Sums up the journals that were written for a project, or by one of its teams, in half a day. */
interface DailyPoints {
  id: number
  projectId: number
  /** 0 for the whole project. */
  teamId: number
  /**
   * The date alone, since it is compared with the first characters of a journal's writtenAt.
   */
  day: string
  period: 'am' | 'pm'
}

export const dailyPoints: Feature = {
  tables: ['dailyPoints'],

  seed(state, { housing, steelCrew }) {
    // Each entry is days ago, half and team. The first two cover the same morning, once for the
    // crew and once for the whole project.
    for (const [days, period, teamId] of [[3, 'am', steelCrew.id], [3, 'am', 0], [2, 'pm', 0], [1, 'pm', 0]] as const) {
      state.add(state.dailyPoints, { projectId: housing.id, teamId, day: state.ago(days).slice(0, 10), period })
    }
  },

  operations: [
    get('v5/worklog-view/daily-reports', ({ state, person, params }) => {
      const projects = projectsInView(state, person).map(({ id }) => id)
      // The keys must be field names of DailyPoints, because the filter looks them up by name. 0
      // or an empty text means that the caller doesn't mind.
      const asked = { projectId: params.number('proid', 0), day: params.text('date', ''), period: params.text('period', '') }
      const rows = state.dailyPoints.filter(points => projects.includes(points.projectId)
        && Object.entries(asked).every(([name, value]) => !value || points[name as keyof typeof asked] === value))
      // Reversing puts the rows added last first; filter has made a new array, so the table keeps
      // its order.
      return paged(rows.reverse().map(points => describe(state, points)), params, 0)
    }),
    get('v5/worklog-view/daily-report-detail', ({ state, person, params, origin }) => {
      const points = one(state.dailyPoints, params.number('id'))
      // The result isn't used: the lookup is there to stop the request when the project is outside
      // the caller's view.
      one(projectsInView(state, person), points.projectId)
      return { ...describe(state, points), content: '', content_blocks: blocksOf(state, origin, points) }
    }),
  ],
}

function describe(state: State, { id, projectId, teamId, day, period }: DailyPoints) {
  const { name } = one(state.projects, projectId)
  // The time is fixed by the half: a morning is dated 12:00:00 of its day, an afternoon 18:30:00.
  return {
    id,
    title: `${name}${period === 'am' ? '上午' : '下午'}要点`,
    ctime: `${day} ${period === 'am' ? '12:00' : '18:30'}:00`,
    scope: teamId ? 'team' : 'project',
    team_node_name: teamId ? teamPath(state, teamId) : '',
    Pname: name,
    report_date: day,
    period,
  }
}

/**
 * Team 0 matches journals of any team, another id only its own. Hours are compared as two-digit
 * text: "06" is below "12" and so morning, while "12" and "17" are afternoon.
 */
const blocksOf = (state: State, origin: string, { projectId, teamId, day, period }: DailyPoints) => state.journals
  .filter(journal => journal.projectId === projectId && [0, journal.teamId].includes(teamId)
    && journal.writtenAt.startsWith(day) && (journal.writtenAt.slice(11, 13) < '12') === (period === 'am'))
  .flatMap(({ type, authorId, texts, files }) => {
    const source = `${journalTypes[type]} ${nameOf(state, authorId)}`
    // Recordings are left out here; a journal gives one text block, followed by its pictures.
    const photos = Object.values(files).flat().map(({ fileId }) => one(state.files, fileId)).filter(file => file.type.startsWith('image/'))
    return [
      { type: 'text', text: Object.values(texts).filter(Boolean).join('\n') },
      ...photos.map(({ url }) => ({ type: 'image', url: origin + url, source })),
    ]
  })
