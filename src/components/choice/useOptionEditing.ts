import { shallowRef, type Ref } from 'vue'
import { askModal } from '@/kit/feedback'
import { field, textOf } from './options'

interface Editing<Option> {
  show: Ref<boolean>
  settings: () => { label: string; crudValueKey: string; deleteQuestion?: string; customCrud?: boolean; closeOnCustomCrud: boolean }
  add: (text?: string) => void
  edit: (change: { item: Option } & Record<string, unknown>) => void
  remove: (option: Option) => void
}

/** Adding, renaming and deleting options. The page saves; it may also ask for names and confirmations itself. */
export function useOptionEditing<Option extends object>({ show, settings, ...tell }: Editing<Option>) {
  /** What is being named: an option, or a new one. */
  const naming = shallowRef<{ item?: Option } | null>(null)

  function pageDeals() {
    const { customCrud, closeOnCustomCrud } = settings()
    if (customCrud && closeOnCustomCrud) show.value = false
    return customCrud
  }

  return {
    naming,

    add() {
      if (pageDeals()) tell.add()
      else naming.value = {}
    },

    edit(item: Option) {
      if (pageDeals()) tell.edit({ item })
      else naming.value = { item }
    },

    async remove(option: Option) {
      const { label, deleteQuestion } = settings()
      const name = textOf(field(option, label))
      const question = deleteQuestion ? { title: name, text: deleteQuestion } : { text: `确定删除「${name}」吗？` }
      if (pageDeals() || await askModal({ ...question, isGrave: true })) tell.remove(option)
    },

    saveName(name: string) {
      const item = naming.value?.item
      naming.value = null
      if (item) tell.edit({ item, [settings().crudValueKey]: name })
      else tell.add(name)
    },
  }
}
