import { watch } from 'vue'
import { lockPortrait, pushClientId, storage, systemInfo } from '@/kit'
import { daysSinceFirstOpen, reportNewcomer } from '@/account/newcomer'

/** Whether this is an iPhone with a tall screen. */
const isIphoneX = () => {
  const { system, windowHeight, windowWidth, screenHeight } = systemInfo()
  const threshold = windowHeight === screenHeight ? 1.8 : 1.65
  return /^ios\b/i.test(system) && windowHeight / windowWidth > threshold
}

/** Reports once a day that a new player has opened the app, from the second to the seventh day. */
const reportFirstOpen = () => {
  const today = new Date().toLocaleDateString()
  if (storage.get('lastRecordDate') === today || daysSinceFirstOpen() < 2) return
  if (!reportNewcomer('新用户-打开App', 'openAppTime')) return
  storage.set('lastRecordDate', today)
  storage.set('lastFirstOpenTime', Date.now())
}

export const launch = () => {
  lockPortrait()
  storage.set('isIphoneX', isIphoneX())
  // Report later, so that the first screen appears sooner.
  setTimeout(reportFirstOpen, 2000)
  // The push service returns the phone's id late, and may change it.
  watch(pushClientId, (id) => id && storage.set('deviceId', id), { immediate: true })
}
