/*
 * Lists journals, shows one in full and exports it as a sheet. Lists and single lookups both start
 * from journalsInView, so company and project limit them alike. Opening the details is the one
 * step that writes: it adds the reader to readBy, on which the unread filter of the list depends.
 * describeFiles also serves the form for changing a journal, so its keys matter to both.
 */
import { get, paged, type Feature, type MemberCall } from '../../feature'
import { Refusal } from '../../refusal'
import { sheetFile } from '../../sheet'
import { one, type State } from '../../state'
import { fileOf } from '../project/projectFiles'
import { projectsInView } from '../staff/memberProjects'
import { peopleOn } from './journalFiles'
import {
  describeHead, fileLists, isOfStaff, journalsInView, journalTypes, listNames, mayChange, type Journal, type Weather,
} from './journals'

/** Journals as everybody in the company reads them. */
export const journalReading: Feature = {
  operations: [
    get('v5/worklog-view/projects', ({ state, person }) =>
      projectsInView(state, person).map(project => ({ ID: project.id, Name: project.name, InnCode: fileOf(state, project).number }))),

    get('v5/worklog-view/list', call => {
      const { state, person, params } = call
      const types = params.text('types').split(',').map(Number)
      // Dates are compared as text, which works for year-month-day. An empty start lies below
      // every day; an empty end must be skipped, because every day lies above it.
      const [start, end] = [params.text('start', ''), params.text('end', '')]
      // Project 0 lets all projects through. Only is_read "0" filters, leaving what the caller
      // hasn't opened.
      const isWanted = (journal: Journal) => {
        const day = journal.writtenAt.slice(0, 10)
        return types.includes(journal.type)
          && day >= start && (!end || day <= end)
          && [0, journal.projectId].includes(params.number('proid', 0))
          && !(params.text('is_read', '') === '0' && journal.readBy.includes(person.id))
      }
      // org_all lifts the restriction, and mine and staff are then not even read. Otherwise the
      // two add up, and with neither set no journal is shown.
      const isShown = (journal: Journal) => params.number('org_all', 0) === 1
        || (params.number('mine') === 1 && journal.authorId === person.id)
        || (params.number('staff') === 1 && isOfStaff(state, person, journal))
      const rows = journalsInView(state, person).filter(journal => isShown(journal) && isWanted(journal))
      // Listing leaves readBy alone, so a row stays unread until its details are opened.
      return paged(rows.map(journal => ({
        ...describeHead(state, journal),
        is_read: journal.readBy.includes(person.id) ? 1 : 0,
        Content: journal.texts.Content ?? '',
        pre_shift_person_count: journal.headCount ?? null,
        acceptance_record: journal.texts.acceptance_record ?? '',
        acceptance_status: 0,
        construction_progress_name: '',
        progress_description: journal.texts.progress_description ?? '',
      })), params, 0)
    }),

    get('v5/worklog-view/detail', show),
    get('worklog/one', show),

    get('v5/worklog-view/export', call => {
      const { state, params } = call
      const journal = seenJournal(call)
      const { type, texts, headCount } = journal
      const head = describeHead(state, journal)
      // Each list has its own parameter, named like the answer's key in lower case: substance_pic
      // "12,15" gives 12 and 15. Empty parts are dropped first, as Number would turn them into 0.
      const chosen = Object.values(fileLists).flatMap(list => params.text(list.toLowerCase(), '').split(',').filter(Boolean).map(Number))
      // Serves twice: its keys tell which files belong to the journal, its values caption them.
      // For a file listed twice the later caption wins.
      const captions = new Map(Object.values(journal.files).flat().map(({ fileId, caption }) => [fileId, caption]))
      if (chosen.some(id => !captions.has(id))) throw new Refusal('所选照片不属于该日志')
      // Empty texts and a missing head count get no row, while a count of 0 does. A photo without
      // a caption is represented by its url.
      return sheetFile(`${journalTypes[type]}${head.LogTime.slice(0, 10)}`, [
        ['工程名称', head.Pname],
        ['记录人', head.username],
        ['时间', head.LogTime],
        ['施工地点', head.construction_area],
        ...Object.values(texts).filter(Boolean).map(text => ['内容', text]),
        ...headCount === undefined ? [] : [['核对人数', headCount]],
        ...chosen.map(id => ['照片', captions.get(id) || one(state.files, id).url]),
      ])
    }),
  ],
}

/**
 * Searches what the caller can see rather than the whole table, so knowing an id isn't enough.
 */
const seenJournal = ({ state, person, params }: MemberCall) => one(journalsInView(state, person), params.number('id'))

function show(call: MemberCall) {
  const { state, person, origin } = call
  const journal = seenJournal(call)
  const { day, night, alert, texts, headCount, readBy } = journal
  // readBy is the journal's own array, so this changes the stored journal. The check keeps each
  // reader in it once.
  if (!readBy.includes(person.id)) readBy.push(person.id)
  return {
    ...describeHead(state, journal),
    weather_alter: alert,
    Weather: day.name,
    Temperature: temperature(day),
    WindForce: day.wind,
    WeatherNight: night.name,
    TemperatureNight: temperature(night),
    WindForceNight: night.wind,
    ...texts,
    pre_shift_person_count: headCount ?? null,
    is_day: mayChange(state, person, journal) ? 1 : 0,
    ...describeFiles(state, origin, journal),
  }
}

/**
 * Leaves out a missing bound along with its slash: "4" and "11" give "4/11", just "11" gives "11".
 * The text "0" isn't empty and stays.
 */
const temperature = ({ min, max }: Weather) => [min, max].filter(Boolean).join('/')

/** All lists of a journal's files, as forms and details know them. */
export const describeFiles = (state: State, origin: string, { files }: Journal) =>
  Object.fromEntries(listNames.map(name => [fileLists[name], (files[name] ?? []).map(({ fileId, caption }) => {
    // Every list name gets a key, with an empty array if the journal has no such files. A video
    // shares typeid 1 with pictures and is told apart by is_video.
    const file = one(state.files, fileId)
    const isPicture = file.type.startsWith('image/')
    return {
      id: fileId,
      typeid: file.type.startsWith('audio/') ? 6 : 1,
      is_video: file.type.startsWith('video/') ? 1 : 0,
      img_url: origin + file.url,
      thumb_url: isPicture ? origin + file.url : '',
      cover_url: '',
      content: caption,
      is_checked: 0,
      ...(name === 'pre_shift_pic' && isPicture && { person_count: peopleOn(file) }),
    }
  })]))
