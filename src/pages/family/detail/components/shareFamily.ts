import { ownProfile } from '@/account/profile'
import { shareImageUrl } from '@/config'
import { share, withQuery } from '@/kit'

/** Sends a family to a WeChat chat, with a link to a page of the operator. */
export const shareFamily = (page: string) =>
  share({
    provider: 'weixin',
    scene: 'WXSceneSession',
    type: 0,
    title: '分享家族',
    imageUrl: shareImageUrl,
    // The public key: whoever holds the account key is signed in.
    href: withQuery(page, { uId: ownProfile()?.userBase.yUId ?? '' }),
  }).catch(() => {})
