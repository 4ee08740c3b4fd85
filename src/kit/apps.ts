import { AppLauncher } from '@capacitor/app-launcher'
import { Capacitor } from '@capacitor/core'
import { hasProvider } from './providers'

/** Android finds an app by its package name, iOS by its URL scheme. */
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

/**
 * Whether the provider's app is installed and supported by this build. In a build for the local
 * servers, browsers simulate the app.
 */
export const hasApp = async (name: ProviderApp) => {
  if (!hasProvider(name)) return false
  const platform = Capacitor.getPlatform()
  return platform === 'web' || isInstalled(apps[name][platform === 'ios' ? 'ios' : 'android'])
}

/** Safe URL schemes. URLs come from servers, and a browser would run `javascript:` as code. */
const allowedSchemes = /^(https?|market|itms-appss?):/i

/**
 * Opens a web page or an app store outside of the app. Resolves with false if the URL isn't
 * allowed, or if a phone can't open it.
 */
export const openAddress = async (url: string): Promise<boolean> => {
  if (!allowedSchemes.test(url)) return false
  return AppLauncher.openUrl({ url }).then(
    ({ completed }) => completed,
    () => false,
  )
}
