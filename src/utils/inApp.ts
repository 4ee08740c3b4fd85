import { hasApp, type ProviderApp, toast } from '@/kit'

const names = { weixin: '微信', qq: 'QQ', alipay: '支付宝' } as const

/** Whether the player has the app. Otherwise he hears that he needs it. */
export const ensureApp = async (app: ProviderApp): Promise<boolean> => {
  const isThere = await hasApp(app)
  if (!isThere) toast(`请先安装${names[app]}`)
  return isThere
}

/** Shares or opens something in another app. Tells whether it was done: the player may cancel. */
export const inApp = async (app: ProviderApp, act: () => Promise<unknown>): Promise<boolean> => {
  if (!(await ensureApp(app))) return false
  return act().then(
    () => true,
    (error) => {
      console.warn(`${names[app]} did not do it`, error)
      return false
    },
  )
}
