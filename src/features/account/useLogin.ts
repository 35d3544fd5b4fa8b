import { computed, reactive, ref } from 'vue'
import { settingsOf } from '@/common/answers'
import { accounts } from '@/common/api/accounts'
import { busy } from '@/common/busy'
import { once, wait } from '@/common/timing'
import { p } from '@/common/p'
import { askThen } from '@/common/questions'
import { save } from '@/common/saving'
import { useRecord } from '@/common/useRecord'
import { log } from '@/kit/log'
import { networkType } from '@/kit/network'
import { restartAt } from '@/kit/pages'
import { pushClientId } from '@/kit/push'
import { storage } from '@/kit/storage'
import { rememberAccount } from './rememberedAccounts'
import { askLogin, openSession, sourceFrom } from './session'

const RESIGNED = 1002
const PUSH_WAIT_MS = 5000

/** What the login page knows, and the way from its form to the home page. */
export function useLogin() {
  const model = reactive({ phone: '', password: '' })
  const rememberPwd = ref(true)
  const isAgreeuserPrivacy = ref(Boolean(storage.get('isAgreeuserPrivacy')))

  const source_from = ref(sourceFrom())
  const usesMaterialApp = computed({
    get: () => source_from.value === 'materialApp',
    set(on) {
      source_from.value = on ? 'materialApp' : 'subApp'
      storage.set('source_from', source_from.value)
    },
  })

  let clientid = ''
  const asking = wait(10).then(pushClientId).then(id => { clientid = id }, error => log.warn('推送注册失败', error))
  // The phone may have to ask its user first, and some never get an answer.
  const isAsked = Promise.race([asking, wait(PUSH_WAIT_MS)])

  // The connection may be back by the next time.
  const { record: service } = useRecord(
    async () => settingsOf(await accounts.messageAppInfo<{ is_close_group_register: number }>()), { reloads: 'shown', isSilent: true },
  )
  const canRegisterCompany = computed(() => Number(service.value?.is_close_group_register) === 0)

  async function warnWithoutNetwork() {
    const type = await networkType().catch(() => 'none')
    if (type === 'none') p.t('请检查您的网络或app的网络权限是否开启')
  }

  const ajaxLogin = once(async () => {
    const { phone, password } = model
    storage.set('source_from', source_from.value)
    const answer = await busy(isAsked.then(() => askLogin({ phone, password, clientid })))
    if (answer?.status === RESIGNED) return offerReinstatement(phone)
    if (answer?.status !== 1000) return p.t(answer?.message || '登录失败')
    if (!answer.data?.token) return p.t('登录失败')

    storage.set('isAgreeuserPrivacy', true)
    p.t('登录成功！', 'success')
    await openSession(answer, phone)
    if (rememberPwd.value) await rememberAccount({ userId: phone, password })
    await wait(500)
    // Back from home leaves the app: behind it would stand a password that anybody could read.
    await restartAt('/pages/user/index/index')
  })

  return { model, rememberPwd, isAgreeuserPrivacy, usesMaterialApp, canRegisterCompany, warnWithoutNetwork, ajaxLogin }
}

const offerReinstatement = (mobile: string) => askThen('您的账户目前是离职状态，是否要申请复职？',
  () => save(() => accounts.userapplyResumeWork({ mobile }), '申请成功，请耐心等待审批'))
