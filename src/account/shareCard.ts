import { appName, shareImageUrl, shareInviteNewUser } from '@/config'
import { share, withQuery } from '@/kit'
import { inApp } from '@/utils/inApp'
import { ownProfile } from './profile'

/** A page of the operator with the player's public id: links travel, his key must not. */
export const pageLink = (page: string, fields: Readonly<Record<string, string>> = {}) =>
  withQuery(page, { ...fields, uId: ownProfile()?.userBase.yUId ?? '' })

/** Invites new players: whoever comes by it counts as invited by this one. */
export const inviteCard = (page = shareInviteNewUser): Card => ({
  href: pageLink(page),
  title: '邀新有礼',
  summary: `快来玩${appName}，好友送你大礼包！`,
})

const scenes = { chat: 'WXSceneSession', timeline: 'WXSceneTimeline' } as const

interface Card {
  readonly title: string
  readonly summary?: string
  readonly href: string
}

/** Sends a card to a WeChat chat or to the timeline; true when the player has sent it. */
export const shareCard = (card: Card, to: keyof typeof scenes = 'chat'): Promise<boolean> =>
  inApp('weixin', () =>
    share({ provider: 'weixin', scene: scenes[to], type: 0, imageUrl: shareImageUrl, ...card }),
  )
