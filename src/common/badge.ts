import { setBadge } from '@/kit/badge'
import { platform } from '@/kit/device'
import { storage } from '@/kit/storage'

/** The app's badge: unread messages and pending approvals together. */
export function setBadgeNumber() {
  const total = Number(storage.get('messageNum') ?? 0) + Number(storage.get('arvNum') ?? 0)
  setBadge(total || (platform() === 'ios' ? 0 : -1))
}
