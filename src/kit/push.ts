import { onPhone, platform } from './device'
import { storage } from './storage'
import { answer, noted, onTestEvent } from './testAnswers'

export interface PushPayload {
  /** The page that a tap opens. */
  redirect_url?: string
  title?: string
  content?: string
  [field: string]: unknown
}

// Without the push service's project file, asking for the client id would end an Android app.
const isSetUp = () => onPhone() && import.meta.env.VITE_PUSH === 'on'

const loadPush = () => import('@capacitor/push-notifications')
const loadLocal = () => import('@capacitor/local-notifications')

let clientId: Promise<string> | undefined

/** The service needs a moment to forget an address. Asked sooner, it gives the same one again, which is dead by then. */
const FORGETTING_MS = 3000
let forgotten = Promise.resolve()

/** The address of this phone at the push service, empty when there is none. */
export async function pushClientId() {
  const given = answer('pushClientId')
  if (given !== undefined || !isSetUp()) return given ?? ''
  const id = await (clientId ??= register())
  // The connection or the permission may be there by the next time.
  if (!id) clientId = undefined
  return id
}

/** What is still sent to this phone's address reaches nobody. */
export async function endPush() {
  if (noted('endPush') || !isSetUp()) return
  clientId = undefined
  forgotten = new Promise(resolve => { setTimeout(resolve, FORGETTING_MS) })
  await (await loadPush()).PushNotifications.unregister()
}

async function register() {
  await forgotten
  const { PushNotifications } = await loadPush()
  if ((await PushNotifications.requestPermissions()).receive !== 'granted') return ''
  return new Promise<string>(resolve => {
    void PushNotifications.addListener('registration', ({ value }) => resolve(value))
    void PushNotifications.addListener('registrationError', () => resolve(''))
    void PushNotifications.register()
  })
}

/** Android starts an app that it has ended with the message that once opened it, as if somebody had tapped that again. */
function isFirstTap(id: string | number) {
  if (platform() !== 'android') return true
  const tapped = storage.get<unknown[]>('tappedMessages') ?? []
  storage.set('tappedMessages', [id, ...tapped].slice(0, 50))
  return !tapped.includes(id)
}

export async function onPushTapped(act: (payload: PushPayload) => void) {
  onTestEvent('pushTapped', act)
  if (!onPhone()) return
  const [{ PushNotifications }, { LocalNotifications }] = await Promise.all([loadPush(), loadLocal()])
  await PushNotifications.addListener('pushNotificationActionPerformed', ({ notification }) => {
    if (isFirstTap(notification.id)) act(notification.data)
  })
  await LocalNotifications.addListener('localNotificationActionPerformed', ({ notification }) => {
    if (isFirstTap(notification.id)) act(notification.extra)
  })
}

/** A notification that comes while the app runs. */
export async function onPushReceived(act: (payload: PushPayload) => void) {
  onTestEvent('pushReceived', act)
  if (!onPhone()) return
  const { PushNotifications } = await loadPush()
  await PushNotifications.addListener('pushNotificationReceived', ({ title, body, data }) => act({ title, content: body, ...data }))
}

/** Shows a notification beside earlier ones; a tap on it counts as a tap on a push. */
export async function showLocalNotification(notification: { title: string; content: string; payload: PushPayload }) {
  if (noted('showLocalNotification', notification) || !onPhone()) return
  const { title, content, payload } = notification
  const { LocalNotifications } = await loadLocal()
  // For one that comes to the second, Android would first send the user to its settings.
  const isExactNotification = false
  await LocalNotifications.schedule({
    notifications: [{ id: Date.now() % 2 ** 31, title, body: content, extra: payload, isExactNotification }],
  })
}
