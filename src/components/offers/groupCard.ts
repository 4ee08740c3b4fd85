import { appCorpid, appCustomerUrl, appName, shareImageUrl } from '@/config'
import { isInstalled, openCustomerChat, share, toast } from '@/kit'

/** What the group pop-ups do in WeChat; each tells whether it was done. */
const inWeixin = async (act: () => Promise<void>): Promise<boolean> => {
  if (!(await isInstalled('com.tencent.mm', 'weixin://'))) {
    toast('请先安装微信')
    return false
  }
  return act().then(
    () => true,
    (error) => {
      console.warn('WeChat did not do it', error)
      return false
    },
  )
}

export const shareGroup = (href: string, started: () => void = () => {}) =>
  inWeixin(() => {
    started()
    return share({
      provider: 'weixin',
      scene: 'WXSceneSession',
      type: 0,
      title: '进群领取钻石',
      summary: `来${appName}的群里，每天都有固定车队和福利`,
      imageUrl: shareImageUrl,
      href,
    })
  })

export const askForGroup = () =>
  inWeixin(() => openCustomerChat({ corpid: appCorpid, url: appCustomerUrl }))
