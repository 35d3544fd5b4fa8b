/*
 * Shows journals by author: those of one user, arranged by writtenByTime, and the users who have
 * written any. Both start from writtenBy, which narrows what the caller may see.
 */
import { get, type Feature, type MemberCall } from '../../feature'
import { one } from '../../state'
import { userOf } from '../account/people'
import { describeHead, journalsInView, type Journal } from './journals'
import { writtenByTime } from './writtenByTime'

/** The journals of one person, and who has written any for a project. */
export const journalOverviews: Feature = {
  operations: [
    ...writtenByTime('worklog', call => writtenBy(call, call.params.number('userid')), ({ state }, journal: Journal) => {
      const { ID, LogTime, type, Pname } = describeHead(state, journal)
      return { ID, LogTime, type, proname: Pname, Content: Object.values(journal.texts).find(Boolean) ?? '' }
    }),
    get('worklog/getprojectuserlist', call => {
      // The set compares objects, so it relies on userOf returning the same object for the same
      // user.
      const authors = new Set(writtenBy(call).map(journal => authorOf(call, journal)))
      return [...authors].map(({ id, name }) => ({ userID: id, username: name }))
    }),
  ],
}

/**
 * A journal names a person, but requests name a user, who may have several persons.
 */
const authorOf = ({ state }: MemberCall, { authorId }: Journal) => userOf(state, one(state.persons, authorId))

function writtenBy(call: MemberCall, userId?: number) {
  // 0 or a missing project leaves the project open.
  const projectId = call.params.number('proid', 0)
  return journalsInView(call.state, call.person).filter(journal =>
    (!projectId || journal.projectId === projectId) && (!userId || authorOf(call, journal).id === userId))
}
