import { p } from '@/common/p'
import type { MenuItem } from '@/features/account/menu'
import { companyId, type UserRecord } from '@/features/account/userRecord'
import { keepScreenOn } from '@/kit/appLife'
import { log } from '@/kit/log'
import { openAddress, openPage } from '@/kit/pages'
import type { EntryGate } from './entryGate'
import type { HomeMarqueeItem } from './HomeIdentityHelpers'
import { homeMenuTarget } from './homeMenuRoute'

interface MenuTap {
  info: Partial<UserRecord>
  gate?: EntryGate
  approvalCount: Record<string, unknown>
  scan: () => unknown
}

const isScan = ({ Code, ImgName, Name }: MenuItem) => Code === 'qr_scan' || ImgName === 'qr_scan' || Name === '扫一扫'

export async function tapMenu(item: MenuItem, tap: MenuTap) {
  const closed = tap.gate?.toast ?? (item.is_development === 0 && '功能开发中，敬请期待…')
  if (closed) return p.t(closed)
  if (isScan(item)) return tap.scan()

  void keepScreenOn(false)
  const { info } = tap
  const target = homeMenuTarget(item, {
    groupId: companyId(info),
    typeId: info.TypeID,
    auth: info.auth,
    departmentName: info.dname,
    rank: info.Rank,
    userId: info.ID,
    approvalCount: tap.approvalCount,
  })
  if (!target) {
    log.info('未匹配到菜单路由：', item.ImgName)
    return p.t('未找到指定页面')
  }
  await openAddress(target.route, target.params)
}

/** Opens what a message of the marquee is about; the honour roll has no page. */
export async function toDetail({ Type, send_id }: HomeMarqueeItem) {
  if (Type === 0) await openPage('/pages/notice/detail/detail', { id: send_id })
  if (Type === 1) await openPage('/pages/notice/index/index', { isMessage: 1 })
  if (Type === 2) await openPage('/pages/user/approval/signInArv')
}
