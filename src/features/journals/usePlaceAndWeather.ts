import { onScopeDispose } from 'vue'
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

/** Longer than this photos don't wait to learn where they were taken, however many there are. */
const PATIENCE_MS = 4000

/** Finds the phone once a day, for the photos and, in a new journal, for the day's weather. */
export function usePlaceAndWeather(form: JournalForm, wantsWeather: boolean) {
  let place: LocationResult | undefined
  let locating: Promise<unknown> | undefined
  let waiting: Promise<unknown> | undefined
  let day = ''
  const locateAgain = () => {
    locating = locate()
    waiting = undefined
  }
  let hasFailed = false
  const tellFailure = (): undefined => {
    hasFailed = true
    showToast('定位或天气信息获取失败，请开启定位后重试')
  }
  onScopeDispose(onConnected(() => { if (hasFailed) locateAgain() }))

  onShow(() => {
    const now = today()
    if (now === day) return
    // Phones keep the app open overnight.
    if (day && wantsWeather) Object.assign(form, beginDay())
    day = now
    locateAgain()
  })

  async function locate() {
    place = undefined
    hasFailed = false
    if (!await isAllowed(['ACCESS_FINE_LOCATION'], '获取当前位置以生成照片水印和加载天气信息')) return
    place = await location({ geocode: true, isSilent: true }).catch(tellFailure)
    // No photo waits for the weather.
    if (place && wantsWeather) void fillWeather(place).catch(tellFailure)
  }

  async function fillWeather({ longitude, latitude }: LocationResult) {
    const { status, data } = await api.workloggetweather<Forecast>({ longitude, latitude }, { isSilent: true })
    if (status !== 1000) return
    form.weather_alter = data.alert?.title || form.weather_alter
    const told: DayWeather = { ...partOf(data, 'day'), ...partOf(data, 'night') } as DayWeather
    // What somebody has typed meanwhile they know better.
    for (const name of Object.keys(told) as (keyof DayWeather)[]) if (form[name] === '') form[name] = told[name]
  }

  return {
    locateAgain,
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
