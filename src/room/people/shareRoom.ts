import { shareHref, shareImageUrl } from '@/config'
import { share, withQuery } from '@/kit'
import { useGame } from '@/store'
import { ownProfile } from '@/account/profile'

/** Sends the room to a WeChat chat as a card; rejects when the player cancels. */
export const shareRoom = (typeNmae: string, title: string, summary: string) =>
  share({
    provider: 'weixin',
    scene: 'WXSceneSession',
    type: 0,
    title,
    summary,
    imageUrl: shareImageUrl,
    // The public key: whoever holds the account key is signed in.
    href: withQuery(shareHref, {
      uId: ownProfile()?.userBase.yUId ?? '',
      roomId: useGame().roomId,
      typeNmae,
    }),
  })
