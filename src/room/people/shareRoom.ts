import { shareHref, shareImageUrl } from '@/config'
import { share, withQuery } from '@/kit'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'
import { inApp } from '@/utils/inApp'

const providers = {
  weixin: { provider: 'weixin', scene: 'WXSceneSession', type: 0, imageUrl: shareImageUrl },
  qq: { provider: 'qq', type: '1' },
} as const

/** Shares the room in a chat of another app. Resolves with whether it was shared. */
export const shareRoom = (
  typeNmae: string,
  title: string,
  summary: string,
  to: keyof typeof providers = 'weixin',
): Promise<boolean> =>
  inApp(to, () =>
    share({
      ...providers[to],
      title,
      summary,
      // Use the public `yUId`: anybody with the account's secret key could sign in as the player.
      href: withQuery(shareHref, {
        uId: ownProfile()?.userBase.yUId ?? '',
        roomId: useGame().roomId,
        typeNmae,
      }),
    }),
  )
