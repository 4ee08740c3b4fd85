import { $API } from '@/api'
import { lockPortrait, requestPermission, storage, systemInfo } from '@/kit'

const day = 24 * 60 * 60 * 1000

/** Tall phones have room below the last control; page layouts ask for it. */
export const isIphoneX = () => {
  const { system, windowHeight, windowWidth, screenHeight } = systemInfo()
  const threshold = windowHeight === screenHeight ? 1.8 : 1.65
  return /^ios\b/i.test(system) && windowHeight / windowWidth > threshold
}

/** Reports that a new player came back, once a day from his second to his seventh day. */
export const reportFirstOpen = (now = new Date()) => {
  const firstCidTime = Number(storage.get('firstCidTime'))
  const today = now.toLocaleDateString()
  if (!firstCidTime || storage.get('lastRecordDate') === today) return
  const dayNumber = Math.ceil((now.getTime() - firstCidTime) / day)
  if (dayNumber < 2 || dayNumber > 7) return
  storage.set('lastRecordDate', today)
  storage.set('lastFirstOpenTime', now.getTime())
  $API.statistics
    .submit('新用户-打开App', {
      deviceId: storage.get('deviceId'),
      firstCidTime,
      openAppTime: now.getTime(),
    })
    .catch(() => {})
}

const askForNotifications = async () => {
  const { platform, apiLevel } = systemInfo()
  if (platform !== 'android' || apiLevel < 33) return
  const answer = await requestPermission('android.permission.POST_NOTIFICATIONS')
  if (answer === 'failed') console.warn('the notification permission could not be asked for')
}

export const launch = () => {
  lockPortrait()
  storage.set('isIphoneX', isIphoneX())
  // Nobody waits for it, and the first screen comes sooner without it.
  setTimeout(reportFirstOpen, 2000)
  void askForNotifications()
}
