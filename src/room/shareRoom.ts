import { shareHref, shareImageUrl } from '@/config'
import { share, storage, withQuery } from '@/kit'
import type { UserRecord } from '@/records'
import { useGame } from '@/store'

/** Sends the room to a WeChat chat as a card; rejects when the player cancels. */
export const shareRoom = (typeNmae: string, title: string, summary: string) => {
  const { userBase } = storage.get('userInfo') as UserRecord
  return share({
    provider: 'weixin',
    scene: 'WXSceneSession',
    type: 0,
    title,
    summary,
    imageUrl: shareImageUrl,
    // The public key: whoever holds the account key is signed in.
    href: withQuery(shareHref, { uId: userBase.yUId, roomId: useGame().roomId, typeNmae }),
  })
}
