import { hasApp, type ProviderApp, toast } from '@/kit'

const names = { weixin: '微信', qq: 'QQ', alipay: '支付宝' } as const

/** Resolves with whether the app is installed. If not, shows a toast that it is needed. */
export const ensureApp = async (app: ProviderApp): Promise<boolean> => {
  const isThere = await hasApp(app)
  if (!isThere) toast(`请先安装${names[app]}`)
  return isThere
}

/** Shares or opens something in another app. Resolves with false if that fails. */
export const inApp = async (app: ProviderApp, act: () => Promise<unknown>): Promise<boolean> => {
  if (!(await ensureApp(app))) return false
  return act().then(
    () => true,
    (error) => {
      console.warn(`${names[app]} has failed or was cancelled`, error)
      return false
    },
  )
}
