/*
 * Answers the app's requests about conversations, such as listing them, paging through messages,
 * sending and clearing. Most handlers first let partner turn the parameters into a player or a
 * group, and then pass the result to talkWith or sendMessage. A request that can't be fulfilled
 * mostly ends in a Refusal, thrown before anything is sent.
 */
import type { Friend, TalkRecords } from '../../src/records'
import { accountOf, friendsOf } from '../accounts'
import { removeExpectedGiftMessage } from '../gifts'
import { notifyInvitation } from '../notices'
import { otherPlayer } from '../people'
import { isConnected } from '../sockets'
import { ownPicture } from '../storage'
import {
  groups,
  invitation,
  pastPartner,
  sendMessage,
  talkItem,
  talkList,
  talkWith,
  unlistTalk,
} from '../talks'
import { type Call, type Player, Refusal, rooms, type Routes } from '../world'

/** Returns the player or group of a conversation, even if the player's account is deleted. */
function partner({ params, player }: Call) {
  // Type 2 means a group; any other value, even a missing one, means a player.
  if (Number(params.talk_type) !== 2)
    return pastPartner(player, Number(params.receiver_id)) ?? otherPlayer(params.receiver_id)
  const group = groups.get(Number(params.receiver_id ?? params.group_id))
  // An unknown group and one without the caller get the same answer.
  if (!group?.members.includes(player)) throw new Refusal(500, '群聊不存在')
  return group
}

/**
 * Pages backwards, newest message first. With ids 1 to 40 and the default limit of 15, the first
 * call returns 40 to 26 and record_id 26; sending 26 back returns 25 to 11. Without a record_id,
 * or with 0, it starts at the newest.
 */
function records(call: Call): TalkRecords {
  const before = Number(call.params.record_id) || Infinity
  const limit = Math.min(Number(call.params.limit) || 15, 100)
  const older = talkWith(call.player, partner(call)).rows.filter(({ id }) => id < before)
  const rows = older.slice(-limit).reverse()
  // An empty page returns the record_id it was given, so the app's position stays where it was.
  return { rows, record_id: rows.at(-1)?.id ?? Number(call.params.record_id ?? 0) }
}

function text(call: Call): void {
  const content = (call.params.text ?? '').trim()
  if (!content || content.length > 1000) throw new Refusal(500, '消息发送失败')
  sendMessage(call.player, partner(call), 'text', { content })
}

function gift(call: Call): void {
  const receiver = otherPlayer(call.params.receiver_id)
  const [gift_id, gift_count] = [Number(call.params.gift_id), Number(call.params.gift_count)]
  // The message is sent only if a gift with the same receiver, id and count was expected. Groups
  // can't be receivers here, as partner isn't used.
  if (!removeExpectedGiftMessage(call.player, receiver, gift_id, gift_count))
    throw new Refusal(500, '送礼失败')
  sendMessage(call.player, receiver, 'gift', { gift_id, gift_count })
}

function image(call: Call): void {
  const picture = ownPicture(call.player, call.params.image ?? '')
  if (!picture) throw new Refusal(500, '图片不存在')
  sendMessage(call.player, partner(call), 'image', { image: picture })
}

function invite(call: Call): void {
  const card = invitation(rooms.byGame(Number(call.params.game_id)))
  if (!card) throw new Refusal(500, '房间不存在')
  const to = partner(call)
  // Only players have a record, so this tells them from groups. The check for blocking and the
  // notification apply to players alone.
  if ('record' in to && accountOf(to).blocked.has(call.player))
    throw new Refusal(500, '对方暂时无法收到你的邀请')
  sendMessage(call.player, to, 'invite', card)
  if ('record' in to) notifyInvitation(to, call.player, card.zroom_id)
}

const friendItem = ({ record: { userBase, userOutcome, userAsset } }: Player): Friend => ({
  user_id: userBase.tolvaneId,
  avatar: userBase.cdnPortraitUrl,
  name: userBase.nickName,
  sex: userBase.sex,
  expLevelNum: userOutcome.expLevelNum,
  charmLevelNum: userAsset.charmLevelNum,
  signature: userBase.signature,
})

export const chat: Routes = {
  'api/v1/talk/list': ({ player }) => talkList(player),
  'api/v1/talk/records': records,
  'api/v1/talk/create': (call) => {
    const talk = talkWith(call.player, partner(call))
    // Lists the conversation even if no message has been sent in it.
    talk.isListed = true
    return talkItem(talk)
  },
  'api/v1/talk/delete': ({ params, player }) => unlistTalk(player, Number(params.list_id)),
  'api/v1/talk/unread/clear': (call) => {
    talkWith(call.player, partner(call)).unread = 0
  },
  'api/v1/talk/message/deleteall': (call) => {
    // Leaves isListed alone, so clearing the messages doesn't take the conversation off the list.
    Object.assign(talkWith(call.player, partner(call)), { rows: [], summary: '', unread: 0 })
  },
  'api/v1/talk/message/text': text,
  'api/v1/talk/message/images': image,
  'api/v1/talk/message/gift': gift,
  'api/v1/talk/message/invite': invite,
  'api/v1/group/detail': ({ params, player }) => {
    const group = groups.get(Number(params.group_id))
    // Unlike partner, this doesn't refuse strangers or unknown groups: they get an empty list and
    // a count of 0.
    const online = group?.members.includes(player) ? group.members.filter(isConnected) : []
    return {
      online_user_list: online.map(({ record }) => ({ avatar: record.userBase.cdnPortraitUrl })),
      online_user_count: online.length,
    }
  },
  'api/v1/contact/friendlist': ({ player }) => friendsOf(player).map(friendItem),
}
