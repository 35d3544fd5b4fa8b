import { ref } from 'vue'
import { isSet, listOf } from '@/common/answers'
import { api } from '@/common/api'
import { wait } from '@/common/timing'
import { p } from '@/common/p'
import type { UserRecord } from '@/features/account/userRecord'
import { device, platform } from '@/kit/device'
import { askModal } from '@/kit/feedback'
import { appInstalled, openBrowser, openStore, startApp } from '@/kit/otherApps'
import { openAddress } from '@/kit/pages'
import type { PhoneError } from '@/kit/phoneError'
import { openMiniProgram } from '@/kit/share'
import { storage } from '@/kit/storage'

/** What a tap on a slide opens: 1 a page of the app, 2 a web address, 3 another app, 4 a chat app's mini program. */
export type AdvertClickType = 1 | 2 | 3 | 4

export interface HomeAdvert {
  thumb_url: string
  type: AdvertClickType
  url: string
  title?: string
  android_url_scheme?: string
  ios_appid?: string
  ios_url_scheme?: string
  appoint_type?: number
  appoint_url?: string
  super_manager?: 1
}

const superManagerSlide: HomeAdvert = {
  thumb_url: '/static/img/super-manager.jpg',
  type: 1,
  super_manager: 1,
  url: '/pages/user/index/superManagerDesc',
}

/** The carousel: last time's slides at once, the server's when they come. */
export function useAdverts() {
  /** Nothing until they have come for the first time. */
  const adverts = ref(storage.get<HomeAdvert[]>('market_carousel'))
  const autoplay = ref(false)
  const swiperCurrent = ref(0)

  async function load(user: UserRecord, isCurrent: () => boolean) {
    const isAdministrator = isSet(user.is_supper_manager)
    const answer = await api.v2marketcarousel<HomeAdvert[]>({ device_brand: device.brand }, { isSilent: true })
      .catch(reason => {
        // Their place isn't kept for ever.
        adverts.value ??= []
        throw reason
      })
    const slides = listOf(answer)
    if (!isCurrent()) return
    storage.set('market_carousel', slides)
    adverts.value = isAdministrator ? [...slides.slice(0, 1), superManagerSlide, ...slides.slice(1)] : slides
    autoplay.value = true
    if (!isAdministrator) return
    await wait(200)
    if (isCurrent()) swiperCurrent.value = adverts.value!.indexOf(superManagerSlide)
  }

  return { adverts, autoplay, swiperCurrent, load }
}

export async function clickAd(advert: HomeAdvert) {
  const { url } = advert
  const type = Number(advert.type)
  if (type === 1) return openAddress(url)
  if (type === 2) return openBrowser(url)
  if (type === 3) return platform() === 'ios' ? openOnIos(advert) : openOnAndroid(advert)
  if (type === 4 && url) return openChatProgram(advert)
}

async function openChatProgram({ url, appoint_type, appoint_url }: HomeAdvert) {
  await openMiniProgram({ id: url, type: Number(appoint_type) || 0, path: appoint_url }).catch(({ errMsg }: PhoneError) => {
    if (!errMsg.includes('cancel')) p.t('未获取到微信小程序分享链接，跳转失败')
  })
}

async function openOnAndroid(advert: HomeAdvert) {
  const { url: packageName, android_url_scheme } = advert
  if (!packageName) return
  if (!await appInstalled(packageName)) return offerStore(advert, `market://details?id=${packageName}`)
  await startApp(packageName, { query: android_url_scheme }).catch(error => p.t(`打开第三方应用失败-${error.message}`))
}

async function openOnIos(advert: HomeAdvert) {
  const { ios_appid, ios_url_scheme } = advert
  if (!ios_appid && !ios_url_scheme) return
  await startApp(ios_url_scheme ?? '').catch(() => {
    if (ios_appid) return offerStore(advert, `https://apps.apple.com/cn/app/id${ios_appid}`)
  })
}

async function offerStore({ title }: HomeAdvert, link: string) {
  if (!await askModal({ text: title || '您还没有安装此APP,去下载' })) return
  await openStore(link).catch(error => p.t(`打开应用商店失败-${error.message}`))
}
