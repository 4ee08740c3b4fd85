import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor } from '@capacitor/core'

/** The apps whose part the browser plays itself: see `providers`. */
const playedInBrowser = ['com.tencent.mm', 'com.tencent.mobileqq', 'com.eg.android.AlipayGphone']

/** Android knows an app by its package, iOS by its scheme. False when it can't be known. */
export const isInstalled = async (packageName: string, scheme: string) => {
  const platform = Capacitor.getPlatform()
  if (platform === 'web') return playedInBrowser.includes(packageName)
  const url = platform === 'android' ? packageName : scheme
  return AppLauncher.canOpenUrl({ url }).then(
    ({ value }) => value,
    () => false,
  )
}

/** Addresses come from servers, and a browser would run some of them as code. */
const opensOutside = /^(https?|market|itms-appss?):/i

/** Opens a web or store address outside the app; false when nothing can open it. */
export const openAddress = async (url: string): Promise<boolean> => {
  if (!opensOutside.test(url)) return false
  return AppLauncher.openUrl({ url }).then(
    ({ completed }) => completed,
    () => false,
  )
}
