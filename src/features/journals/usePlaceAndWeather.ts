import { onScopeDispose, shallowRef } from 'vue'
import { api } from '@/common/api'
import { today } from '@/common/format'
import { addressText, location, type LocationResult } from '@/common/location'
import { isAllowed } from '@/common/permissions'
import { wait } from '@/common/timing'
import { showToast } from '@/kit/feedback'
import { onConnected } from '@/kit/network'
import { onShow } from '@/kit/pages'
import { beginDay, type DayWeather, type JournalForm } from './journalForm'
import { windText, type Wind } from './weather'

interface Forecast {
  alert?: { title?: string } | null
  day_weather?: string
  night_weather?: string
  day?: { min?: string; max?: string }
  night?: { min?: string; max?: string }
  day_wind?: Wind
  night_wind?: Wind
}

/** Whoever comes back later may stand elsewhere. */
const STAY_MS = 15 * 60_000

/** Longer than this photos don't wait to learn where they were taken, however many there are. */
const PATIENCE_MS = 4000

/** Finds the phone for the photos and, once a day, for the weather of a new journal. */
export function usePlaceAndWeather(form: JournalForm, isNew: boolean) {
  let place: LocationResult | undefined
  let locating: Promise<unknown> | undefined
  let waiting: Promise<unknown> | undefined
  let locatedAt = 0
  let day = ''
  let hasFailed = false
  const isPending = shallowRef(false)

  async function findPlace() {
    place = undefined
    if (!await isAllowed(['ACCESS_FINE_LOCATION'], '获取当前位置以生成照片水印和加载天气信息')) return
    place = await location({ geocode: true, isSilent: true }).catch(() => {
      hasFailed = true
      return undefined
    })
  }
  function locate() {
    locatedAt = Date.now()
    hasFailed = false
    waiting = undefined
    return locating = findPlace()
  }
  let asking: Promise<unknown> | undefined
  const askWeather = (isWanted?: boolean) => asking = tryWeather(isWanted)
  async function tryWeather(isWanted = true) {
    isPending.value = isWanted
    // No photo waits for the weather.
    await locate()
    if (place && isWanted) await fillWeather(place).catch(() => { hasFailed = true })
    isPending.value = false
    if (hasFailed) showToast('定位或天气信息获取失败，请开启定位后重试')
  }
  onScopeDispose(onConnected(() => { if (hasFailed) void askWeather(isNew) }))

  onShow(() => {
    const now = today()
    // Phones keep the app open overnight, and drafts for longer.
    if (isNew && form.told?.day !== now) Object.assign(form, beginDay(), { told: { day: now } })
    if (now !== day) {
      day = now
      void askWeather(isNew)
    } else if ((place || hasFailed) && Date.now() - locatedAt >= STAY_MS) {
      void locate()
    }
  })

  async function fillWeather({ longitude, latitude }: LocationResult) {
    const { status, data } = await api.workloggetweather<Forecast>({ longitude, latitude }, { isSilent: true })
    if (status !== 1000) return
    form.weather_alter = data.alert?.title || form.weather_alter
    const told = { ...partOf(data, 'day'), ...partOf(data, 'night') } as DayWeather
    // What somebody has typed they know better.
    for (const name of Object.keys(told) as (keyof DayWeather)[]) {
      if (form[name] === '' || form[name] === form.told?.[name]) form[name] = told[name]
    }
    form.told = { ...told, day: today() }
  }

  return {
    /** The weather is on its way. */
    isPending,
    askWeather,
    /** Waits for the weather as long as photos do for their place, unless there is some. */
    async whenTold() {
      if (isPending.value && !form.day_weather && !form.night_weather) await Promise.race([asking, wait(PATIENCE_MS)])
    },
    /** Where the photos of this visit are taken, as far as it is known in time. */
    async whereabouts() {
      await (waiting ??= Promise.race([locating, wait(PATIENCE_MS)]))
      const address = place?.address
      return {
        longitude: place?.longitude,
        latitude: place?.latitude,
        address: address ? addressText(address) || address.formatted_address : '',
      }
    },
  }
}

function partOf(forecast: Forecast, part: 'day' | 'night') {
  const wind = forecast[`${part}_wind`]
  return {
    [`${part}_weather`]: forecast[`${part}_weather`] ?? '',
    [`${part}_min`]: forecast[part]?.min ?? '',
    [`${part}_max`]: forecast[part]?.max ?? '',
    [`${part}_wind`]: wind ? windText(wind) : '',
  }
}
