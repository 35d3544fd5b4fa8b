import { shallowRef } from 'vue'
import { busy } from '@/common/busy'
import { p } from '@/common/p'
import { isAllowed } from '@/common/permissions'
import { readContacts } from '@/kit/contacts'
import { platform } from '@/kit/device'
import { askModal } from '@/kit/feedback'
import { addContacts, entriesOf, keepContacts, sortContactsList, storedContacts, type ContactEntry, type FileContact } from './contacts'

/** The phone's address book, or what a contacts file has brought where the phone keeps it to itself. */
export function useContacts() {
  const contacts = shallowRef<ContactEntry[]>([])
  const isImporting = shallowRef(false)

  return {
    contacts,
    isImporting,

    /** Whether there is a list to show, be it an empty one. */
    async read() {
      if (!await isAllowed(['READ_CONTACTS'])) return false
      const found = await busy(readContacts(), '正在读取通讯录...').then((found = []) => found, () => undefined)
      if (!found) {
        p.t('获取联系人失败')
        return false
      }
      const entries = entriesOf(found)
      contacts.value = entries.length ? sortContactsList(entries) : storedContacts()
      if (!contacts.value.length && platform() !== 'ios') void offerImport()
      return true
    },

    add(imported: FileContact[]) {
      contacts.value = addContacts(contacts.value, imported)
      keepContacts(contacts.value)
      isImporting.value = false
    },
  }

  async function offerImport() {
    isImporting.value = await askModal({ text: '未读取到通讯录信息或当前系统限制，点击确定手动导入' })
  }
}
