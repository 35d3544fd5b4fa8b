import { computed, watch } from 'vue'
import { useChoices } from '@/common/useChoices'
import { storedUser } from '@/features/account/userRecord'
import { storage } from '@/kit/storage'
import { listJournalProjects, listTeams, selectableTeams } from './choices'
import { lastSubmit, type BuildingPart, type JournalForm } from './journalForm'

const KEY = 'journal_last_prefs'

/** What a journal is about, and the crew that did the work. A new one begins where the last one was, or with its `part`. */
export function useProjectAndTeam(form: JournalForm, isNew: boolean, part?: BuildingPart) {
  const last = storage.get<Partial<Pick<JournalForm, 'ProjID' | 'team_node_id'>>>(KEY) ?? {}

  /** A team of the project before would be sent unseen if the new one's teams didn't come. */
  function moveTo(ProjID: number | '') {
    if (ProjID === form.ProjID) return
    const team = ProjID === last.ProjID ? last.team_node_id : undefined
    Object.assign(form, { ProjID, team_node_id: team ?? '' })
  }

  // The list may lack it, and then no other will do.
  if (part) moveTo(Number(part.project_id))
  const projects = useChoices(listJournalProjects, list => {
    if (!isNew || part || list.some(({ id }) => id === form.ProjID)) return
    const wanted = [last.ProjID, lastSubmit()?.ProjID, storedUser()?.project_id]
    const found = wanted.map(project => list.find(({ id }) => String(id) === String(project))).find(Boolean) ?? list[0]
    moveTo(found?.id ?? '')
  })

  const teams = useChoices(() => listTeams(form.ProjID), tree => {
    const offered = selectableTeams(tree)
    const team = offered.find(({ value }) => value === Number(form.team_node_id)) ?? offered.find(({ isUsual }) => isUsual)
    if (form.ProjID !== '') form.team_node_id = team?.value ?? ''
  })

  const remember = () => storage.set(KEY, { ProjID: form.ProjID, team_node_id: form.team_node_id })
  // Whoever only looks at a part of a building goes on where they were.
  if (isNew && !part) watch(() => [form.ProjID, form.team_node_id], remember)

  return {
    projects,
    project: computed(() => projects.list.find(({ id }) => id === form.ProjID)),
    moveTo,
    remember,
    teams,
    teamPath: computed(() => selectableTeams(teams.list).find(({ value }) => value === form.team_node_id)?.path ?? ''),
  }
}
