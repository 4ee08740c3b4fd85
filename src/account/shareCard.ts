import { appName, shareImageUrl, shareInviteNewUser } from '@/config'
import { share, withQuery } from '@/kit'
import { inApp } from '@/utils/inApp'
import { ownProfile } from './profile'

/** Adds the player's public id, not the secret account key, to the address of a web page. */
export const pageLink = (page: string, fields: Readonly<Record<string, string>> = {}) =>
  withQuery(page, { ...fields, uId: ownProfile()?.userBase.yUId ?? '' })

/** Card that invites new players. The page behind its link can show the player's invite code. */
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

/** Shares a card in a WeChat chat or on the timeline. Resolves with whether that worked. */
export const shareCard = (card: Card, to: keyof typeof scenes = 'chat'): Promise<boolean> =>
  inApp('weixin', () =>
    share({ provider: 'weixin', scene: scenes[to], type: 0, imageUrl: shareImageUrl, ...card }),
  )
