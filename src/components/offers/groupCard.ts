/*
 * Shares an invitation to the group as a WeChat card, or opens the customer service chat; both go
 * through `inApp`.
 */
import { appCorpid, appCustomerUrl, appName, shareImageUrl } from '@/config'
import { openCustomerChat, share } from '@/kit'
import { inApp } from '@/utils/inApp'

export const shareGroup = (href: string, started: () => void = () => {}) =>
  inApp('weixin', () => {
    // Runs within the callback, so `started` isn't called if `inApp` doesn't run it.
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

export const openGroupService = () =>
  inApp('weixin', () => openCustomerChat({ corpid: appCorpid, url: appCustomerUrl }))
