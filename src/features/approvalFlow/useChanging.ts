import { useTemplateRef } from 'vue'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { once } from '@/common/timing'
import type { ShownList } from '@/components/list/StatusTabs.vue'
import { usePage } from '@/kit/pages'
import { actionsFor, type OwnRequestRow } from './ownRequest'

/** Opens a form with a request of the page's `list` as it is by now: its sender may have changed it on another device. */
export function useChanging<Row extends OwnRequestRow>(open: (row: Row) => unknown) {
  const list = useTemplateRef<ShownList<Row>>('list')
  const { isOnTop } = usePage()
  return once(async ({ ID }: Row) => {
    if (!await busy(async () => list.value!.load()) || !isOnTop()) return
    // An older request, which nobody can change, may have the same number.
    const row = list.value!.rows.find(row => row.ID === ID && actionsFor(row).canChange)
    if (!row) return p.t('已被处理或撤销')
    await open(row)
  })
}
