// @vitest-environment node
import { expect, test } from 'vitest'
import { accounts } from '../../accounts'
import { createStandIn } from '../../app'

/**
 * There is no reset here: the one test adds a journal and later edits the state directly.
 */
const standIn = createStandIn()
/**
 * The names and the variables must stay in the same order.
 */
const [foreman, manager, worker] = (['foreman', 'manager', 'worker'] as const).map(name => standIn.as(accounts[name].phone)) as
  [Caller, Caller, Caller]
type Caller = ReturnType<typeof standIn.as>
interface Row { ID: number; is_read: number; username: string }

test('a journal is read by those it concerns, and changed by its author until midnight', async () => {
  const { id: photo } = standIn.state.files.find(({ type }) => type === 'image/jpeg')!
  const projectId = standIn.state.projects[0]!.id
  const written = { type: 3, ProjID: projectId, progress_description: '三层放线', progress_img: [{ xfilesid: photo, content: '轴线' }] }
  // The description is there but the photo is missing, and a progress report needs both.
  expect(await worker.post('worklog/logaddpost', { ...written, progress_img: [] })).toMatchObject({ status: 1001 })
  const { data: { id } } = await worker.post<{ id: number }>('worklog/logaddpost', written)

  // One row is enough, since the new journal is the newest and comes first while unread.
  const unread = { staff: 1, mine: 0, types: '0,1,2,3', is_read: '0', pagenum: 0, pagesize: 1 }
  // For each reader the order matters: the journal is listed as unread, opening it marks it, and
  // then it has left the list.
  for (const reader of [foreman, manager]) {
    expect((await reader.get<Row[]>('v5/worklog-view/list', unread)).data[0]).toMatchObject({ ID: id, username: '李大山', is_read: 0 })
    expect(await reader.get('v5/worklog-view/detail', { id })).toMatchObject({ data: { is_day: 0, Progress_pic: [{ content: '轴线' }] } })
    expect((await reader.get<Row[]>('v5/worklog-view/list', unread)).data[0]?.ID).not.toBe(id)
  }
  // staff leaves out one's own journals, and the worker leads nobody.
  expect((await worker.get<Row[]>('v5/worklog-view/list', unread)).data).toEqual([])

  expect(await manager.post('worklog/modifypost', { ...written, id })).toMatchObject({ status: 1001 })
  expect(await worker.post('worklog/modifypost', { ...written, id })).toMatchObject({ status: 1000 })
  const own = standIn.state.journals.find(journal => journal.id === id)!
  // Moves the journal to yesterday instead of moving the clock, which ends the author's right to
  // change it.
  own.writtenAt = standIn.state.ago(1)
  expect(await worker.get('worklog/modify', { id })).toMatchObject({ status: 1001 })
})
