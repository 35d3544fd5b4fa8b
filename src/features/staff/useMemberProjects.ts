import { computed, ref, shallowRef } from 'vue'
import { busy } from '@/common/busy'
import { mergeSince } from '@/common/merge'
import { save } from '@/common/saving'
import { once } from '@/common/timing'
import { useRecord } from '@/common/useRecord'
import { TransportError } from '@/kit/http'
import { chooseProjects, listCompanyProjects, listProjectsOf, type MemberProject } from './memberProjects'

const idOf = ({ prid }: MemberProject) => String(prid)

/** The projects that somebody may see, and the choice of others. */
export function useMemberProjects(userId?: string) {
  const { record: own, hasFailed, load } = useRecord(() => listProjectsOf(userId))
  /** All that can be chosen; nothing until the choice begins, which needs both lists. */
  const offered = shallowRef<MemberProject[]>()
  const chosen = ref(new Set<string>())
  let bringIn = mergeSince<string[]>([])
  const areAllChosen = computed(() => Boolean(offered.value?.length) && offered.value!.every(project => chosen.value.has(idOf(project))))

  const edit = once(async () => {
    const projects = await busy(listCompanyProjects())
    const began = own.value!.map(idOf)
    bringIn = mergeSince(began)
    chosen.value = new Set(began)
    offered.value = projects
  })

  async function finish() {
    await save(async () => {
      const now = (await listProjectsOf(userId)).map(idOf)
      return chooseProjects(userId, bringIn([...chosen.value], now))
    }, ({ message }) => message).catch((reason: unknown) => {
      // Nobody ticks all of them once more because the connection was gone.
      if (reason instanceof TransportError) throw reason
    })
    offered.value = undefined
  }

  function turn(project: MemberProject) {
    if (!chosen.value.delete(idOf(project))) chosen.value.add(idOf(project))
  }

  function turnAll() {
    chosen.value = areAllChosen.value ? new Set() : new Set([...chosen.value, ...offered.value!.map(idOf)])
  }

  return {
    own, hasFailed, load, offered, areAllChosen, edit, finish, turn, turnAll,
    isChosen: (project: MemberProject) => chosen.value.has(idOf(project)),
  }
}
