import { followsBack } from '@/account/follow'
import type { PushNotice } from '@/records'

interface Person {
  readonly portrait?: string
  readonly name?: string
  readonly sex?: number | string
}

/** Texts and pictures that the banner shows, whatever the type of notice. */
export interface NoticeView extends Person {
  readonly text: string
  readonly buttonText: string
  /** Text of the follow button; undefined = no such button. */
  readonly followText?: string
  readonly participantPortraits?: readonly (string | undefined)[]
  readonly picture?: string
}

const maxPortraits = 5

/**
 * Returns the texts and pictures for a notice; undefined if its type is unknown. An activity has
 * several participants: `turn` selects the one whom the notice names as the inviter.
 */
export const viewOf = (notice: PushNotice, turn: number): NoticeView | undefined => {
  switch (notice.type) {
    case 1:
      return {
        portrait: notice.friend_user_portrait,
        name: notice.friend_user_nick_name,
        sex: notice.friend_user_sex,
        text: `${notice.friend_user_nick_name}关注了你`,
        followText: followsBack(notice) ? '已关注' : '关注Ta',
        buttonText: '去聊聊',
      }
    case 2:
      return {
        portrait: notice.host_user_portrait,
        name: notice.host_user_nick_name,
        sex: notice.host_user_sex,
        text: notice.invite_msg,
        buttonText: '去看看',
      }
    case 3: {
      const joined = notice.join_user_list ?? []
      const { portrait, nick_name: name, sex } = joined[turn % joined.length] ?? {}
      return {
        portrait,
        name,
        sex,
        text: `${name ?? ''}邀请你参加${notice.activity_name}`,
        buttonText: '去看看',
        participantPortraits: joined.slice(0, maxPortraits).map((player) => player.portrait),
      }
    }
    case 4:
      return {
        portrait: notice.portrait,
        name: notice.nick_name,
        sex: notice.sex,
        text: notice.content,
        buttonText: '去聊聊',
        picture: notice.gift_url,
      }
  }
}
