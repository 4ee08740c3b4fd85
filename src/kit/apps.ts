import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor } from '@capacitor/core'
import { hasProvider } from './providers'

/** Android knows an app by its package, iOS by its scheme. */
const apps = {
  weixin: { android: 'com.tencent.mm', ios: 'weixin://' },
  qq: { android: 'com.tencent.mobileqq', ios: 'mqq://' },
  alipay: { android: 'com.eg.android.AlipayGphone', ios: 'alipay://' },
} as const

export type ProviderApp = keyof typeof apps

const isInstalled = (url: string) =>
  AppLauncher.canOpenUrl({ url }).then(
    ({ value }) => value,
    () => false,
  )

/** Whether a provider's app is on the phone, and this build can talk to it. */
export const hasApp = async (name: ProviderApp) => {
  if (!hasProvider(name)) return false
  const platform = Capacitor.getPlatform()
  return platform === 'web' || isInstalled(apps[name][platform === 'ios' ? 'ios' : 'android'])
}

/** Addresses come from servers, and a browser would run some of them as code. */
const allowedSchemes = /^(https?|market|itms-appss?):/i

/** Opens a web or store address outside the app; false when nothing can open it. */
export const openAddress = async (url: string): Promise<boolean> => {
  if (!allowedSchemes.test(url)) return false
  return AppLauncher.openUrl({ url }).then(
    ({ completed }) => completed,
    () => false,
  )
}
