import { computed, shallowRef, watch } from 'vue'
import { busy } from '@/common/busy'
import { latest } from '@/common/latest'
import { debounce } from '@/common/timing'
import { findNames, groupOf, readCategory, startGroups, type BodyCategory, type NewProject } from './newProject'

/** What follows from the choices of a new project's older form. */
export function useNewProject(form: NewProject, firstBodies: readonly BodyCategory[]) {
  const bodies = shallowRef(firstBodies)
  const turns = latest()

  async function chooseBody(body: BodyCategory) {
    const isCurrent = turns.start()
    const groups = await busy(startGroups(body))
    if (isCurrent()) Object.assign(form, { body, groups })
  }

  async function chooseCategory(category: { id: number; name: string }) {
    const isCurrent = turns.start()
    const { bodies: offered, body, groups } = await busy(readCategory(category.id))
    if (!isCurrent()) return
    bodies.value = offered
    Object.assign(form, { category, body, groups })
  }

  /** Projects whose names are alike; one with the same name is refused. */
  const names = shallowRef<string[]>([])
  /** The name of the last project, or one from the list, is there already. */
  const isTaken = shallowRef(Boolean(form.title))
  const searches = latest()
  const search = debounce(async () => {
    const isCurrent = searches.start()
    const found = form.title ? await findNames(form.title) : []
    if (!isCurrent()) return
    names.value = found
    if (form.title) isTaken.value = found.includes(form.title)
  })
  watch(() => form.title, title => {
    // An answer that doesn't come keeps nobody from going on.
    if (title) isTaken.value = names.value.includes(title)
    return search()
  })

  function takeName(name: string) {
    form.title = name
    isTaken.value = true
  }

  /** Some ways to divide buildings allow more groups, each asked the same. */
  const beginGroup = computed(() => {
    const [first] = form.groups
    return first && Number(form.body?.is_dynamics_append) === 1 ? () => groupOf(first) : undefined
  })

  return { bodies, chooseBody, chooseCategory, names, isTaken, search, takeName, beginGroup }
}
