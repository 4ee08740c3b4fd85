import { watch } from 'vue'
import { lockPortrait, pushClientId, storage, systemInfo } from '@/kit'
import { daysSinceFirstOpen, reportNewcomer } from '@/account/newcomer'

/** Tall phones have room below the last control; page layouts ask for it. */
const isIphoneX = () => {
  const { system, windowHeight, windowWidth, screenHeight } = systemInfo()
  const threshold = windowHeight === screenHeight ? 1.8 : 1.65
  return /^ios\b/i.test(system) && windowHeight / windowWidth > threshold
}

/** Reports that a new player came back, once a day from his second to his seventh day. */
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
  // Nobody waits for it, and the first screen comes sooner without it.
  setTimeout(reportFirstOpen, 2000)
  // The push service gives its id late, and a new one now and then.
  watch(pushClientId, (id) => id && storage.set('deviceId', id), { immediate: true })
}
