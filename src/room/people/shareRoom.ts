import { shareHref, shareImageUrl } from '@/config'
import { share, withQuery } from '@/kit'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'
import { inApp } from '@/utils/inApp'

const providers = {
  weixin: { provider: 'weixin', scene: 'WXSceneSession', type: 0, imageUrl: shareImageUrl },
  qq: { provider: 'qq', type: '1' },
} as const

/** Sends the room to a chat of another app; false when the player cancels. */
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
      // The public key: whoever holds the account key is signed in.
      href: withQuery(shareHref, {
        uId: ownProfile()?.userBase.yUId ?? '',
        roomId: useGame().roomId,
        typeNmae,
      }),
    }),
  )
