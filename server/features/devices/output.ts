import { download, get, type Feature, type MemberCall } from '../../feature'
import { mustUse } from '../organisation/menu'
import { projectsInState } from '../project/projectFiles'
import { sum } from './amounts'
import { jobsIn, rowOf, runRow, runSheet, runsOf, type RunRow } from './deviceWork'

/** What all devices of a project have made. */
export const output: Feature = {
  operations: [
    get('devicerun/projectlist', call => {
      mustUse(call, 'chanliangchaxun')
      return projectsInState(call).map(project => rowOf(call.state, project))
    }),
    get('devicerun/yieldlist', call => ({ proid: call.params.number('proid'), devicerun: runsAskedFor(call) })),
    download('excel/yieldlist', call => runSheet(`${call.params.text('proname')}产量`, runsAskedFor(call))),
  ],
}

/** What sums the runs up besides their operators, by the kind of the query; 0 lists them one by one. */
const sumsBy: (keyof RunRow)[] = ['ReceiveTime', 'concretename', 'House', 'technicstename', 'username']

function runsAskedFor(call: MemberCall): RunRow[] {
  mustUse(call, 'chanliangchaxun')
  const { state, params } = call
  const runs = runsOf(state, jobsIn(call, 'proid')).map(run => runRow(state, run))
  const kind = params.number('type')
  if (!kind) {
    const [from, to] = [params.text('starttime', ''), params.text('endtime', '')]
    const isInRange = (day: string) => day >= from && day <= to
    return runs.filter(({ ReceiveTime }) => params.number('status') === 1 || isInRange(ReceiveTime.slice(0, 10)))
  }
  const by = sumsBy[kind]!
  const groups: RunRow[] = []
  for (const run of runs) {
    const group = groups.find(group => group.username === run.username && group[by] === run[by])
    if (group) group.total = sum([group.total!, run.total])
    else groups.push({ username: run.username, [by]: run[by], total: run.total })
  }
  return groups
}
