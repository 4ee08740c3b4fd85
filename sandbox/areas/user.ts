/*
 * Serves and changes what belongs to one player: profile, follows, blocks, settings and identity
 * checks. The public profile lives in `player.record`, while private flags live in the account,
 * and `status` combines both with the current room into one reply. Two routes choose their handler
 * from a table by `actionType` and refuse unknown types. Handlers check their input before they
 * write, so that a refused request leaves the profile as it was.
 */
import type { FollowActionReply, SyncStatus, UpdateReply, UserLists } from '../../src/records'
import { accountOf } from '../accounts'
import { nearestCity } from '../cities'
import { checkGuess } from '../guesses'
import { payInviter } from '../invites'
import { awardMedal } from '../medals'
import { notifyFollow, reactToFollow } from '../notices'
import { hashPassword, isPassword } from '../password'
import { changeFollow, follows, otherPlayer, seenBy } from '../people'
import { disconnect } from '../sockets'
import { uploadedPicture } from '../storage'
import { voiceToken } from '../voice'
import { type Call, ownEntry, type Player, players, Refusal, rooms, type Routes } from '../world'

const pageLength = 20

/**
 * `flId` is an offset into the list, and `pageValue` is the offset for the next request. With 45
 * players, "40" returns the last five, `pageValue` 60 and `hasMore` 0. The offset is not tied to a
 * player, so a list that changes between two requests shifts the pages.
 */
function followPage(
  player: Player,
  all: readonly Player[],
  { flId = '0' }: Call['params'],
): UserLists['follow'] {
  const end = Number(flId) + pageLength
  return {
    userList: {
      user: all.slice(Number(flId), end).map((other) => seenBy(player, other)),
      hasMore: end < all.length ? 1 : 0,
      pageValue: end,
    },
  }
}

/**
 * The mapped type demands a handler for each list in `UserLists`, with the matching reply.
 * `profile` wraps its one record in an array, whereas `search` returns the user directly.
 */
const userLists: { readonly [List in keyof UserLists]: (call: Call) => UserLists[List] } = {
  profile: ({ player }) => ({ userList: { user: [player.record] } }),
  search: ({ params, player }) => ({
    userList: { user: seenBy(player, otherPlayer(params.tolvaneId ?? params.yUId)) },
  }),
  follow: ({ params, player }) => followPage(player, [...accountOf(player).follows], params),
  // Fans aren't stored: they are found by going through all players and asking who follows this
  // one.
  fan: ({ params, player }) =>
    followPage(
      player,
      [...players.values()].filter((other) => follows(other, player)),
      params,
    ),
}

const followActions: Record<
  string,
  (player: Player, other: Player, type?: string) => FollowActionReply | void
> = {
  // The notice to the other player depends on the result of `changeFollow`, but `reactToFollow`
  // runs on each request.
  add(player, other) {
    if (changeFollow(player, other, true)) notifyFollow(other, player)
    reactToFollow(player, other)
  },
  del: (player, other) => void changeFollow(player, other, false),
  // Type '2' lifts the block; any other type, or none, sets it.
  black(player, other, type) {
    if (type === '2') accountOf(player).blocked.delete(other)
    else accountOf(player).blocked.add(other)
  },
  blackstatus: (player, other) => ({ blackStatus: accountOf(player).blocked.has(other) ? 1 : 0 }),
  // The text reaches the player as a `Refusal` with code 201, so this handler never returns
  // normally.
  report() {
    throw new Refusal(201, '举报成功，我们会尽快核实')
  },
}

/** Returns the address if it is an uploaded picture or one of the app's own; else undefined. */
function portrait(location: string): string | undefined {
  const uploaded = uploadedPicture(location)
  // Refuse "..": otherwise a player could make other phones request any path from the server.
  return uploaded ?? (/^\/static(\/\w[\w.-]*)+$/.test(location) ? location : undefined)
}

/**
 * Sets both address fields together, so that they can't show different pictures. An undefined
 * address changes nothing: `update` thus ignores a picture it doesn't accept and still saves the
 * other fields.
 */
function setPortrait({ record }: Player, address: string | undefined): void {
  if (address) record.userBase.portraitUrl = record.userBase.cdnPortraitUrl = address
}

/**
 * Changes only what was sent, after all texts have passed their checks. An empty signature clears
 * the old one, but an empty birthday keeps it, hence `??` for one and `||` for the other. The
 * length of a name is checked before trimming, so outer spaces count towards the 12.
 */
function update({ params, player }: Call): UpdateReply {
  const { userBase } = player.record
  const account = accountOf(player)
  const { nickName, signature, birthday } = params
  if (nickName !== undefined && !(nickName.trim() && nickName.length <= 12))
    throw new Refusal(500, nickName.trim() ? '昵称太长了' : '请填写昵称')
  // Refuse characters that change the text direction: they also reverse the text around names.
  if (/\p{Bidi_Control}/u.test(nickName ?? '')) throw new Refusal(500, '昵称含有不支持的字符')
  if ((signature ?? '').length > 30) throw new Refusal(500, '签名太长了')
  if (birthday && !/^\d{4}-\d\d-\d\d$/.test(birthday)) throw new Refusal(500, '生日格式不正确')
  userBase.nickName = nickName?.trim() ?? userBase.nickName
  userBase.signature = signature ?? userBase.signature
  userBase.birtyday = birthday || userBase.birtyday
  setPortrait(player, portrait(params.portraitUrl ?? ''))
  // The sex is taken from this request only when the profile is completed; later requests leave it
  // alone, and 'u/updatesex' has its own limit. As the flag is set here, the medal is awarded
  // once.
  if (!account.profileComplete) {
    userBase.sex = params.sex === '2' ? 2 : 1
    account.profileComplete = true
    // Make the app reconnect: then it gets the notices for players with a complete profile.
    disconnect(player)
    awardMedal(player, 1)
  }
  return { user: player.record }
}

function status(player: Player): SyncStatus {
  const account = accountOf(player)
  const room = rooms.current(player)
  return {
    payAttackStatus: 0,
    realNameStatus: account.hasRealName ? 1 : 0,
    canFillInviteCodeStatus: account.usedInviteCode ? 0 : 1,
    youngStatus: account.youngPass ? '1' : '2',
    positionAvailableStatus: 0,
    newUserStatus: account.needsTutorial ? 1 : 0,
    canUpdateSexStatus: account.canChangeSex ? 1 : 0,
    gId: room?.gId ?? 0,
    zId: room?.zId ?? 0,
    zroomZtype: room?.zType ?? 0,
    zroomGametype: room?.gameType ?? 0,
    user: player.record,
  }
}

/**
 * The stored password is also the switch: "" means that the mode is off. Turning it off needs the
 * current password, checked through `checkGuess` with this account's own guesses; if the mode is
 * already off, no password is asked.
 */
function setYoung({ params: { pass = '', rePass, young_status }, player }: Call): void {
  const account = accountOf(player)
  if (young_status === '2') {
    if (account.youngPass)
      checkGuess(account.youngGuesses, '密码', () => isPassword(pass, account.youngPass))
    account.youngPass = ''
    return
  }
  // Without this, a new password could replace the old one without anybody entering the old one.
  if (account.youngPass) throw new Refusal(500, '青少年模式已开启')
  if (pass.length !== 4 || pass !== rePass) throw new Refusal(500, '两次输入的密码不一致')
  account.youngPass = hashPassword(pass)
}

/**
 * Takes eight digits, as in "20230230". Such a date may parse by rolling over to 2 March; written
 * back, it reads "20230302" and so differs from the input. The NaN test must come first, because
 * `toISOString` throws for an invalid date.
 */
const isDay = (text: string): boolean => {
  const day = new Date(`${text.slice(0, 4)}-${text.slice(4, 6)}-${text.slice(6)}T00:00:00Z`)
  return !Number.isNaN(day.getTime()) && day.toISOString().slice(0, 10).replaceAll('-', '') === text
}

export const user: Routes = {
  'u/userlistaction': (call) => {
    const list = ownEntry(userLists, call.params.actionType)
    if (!list) throw new Refusal(500, '参数错误')
    return list(call)
  },

  'fl/flaction': ({ params, player }) => {
    const act = ownEntry(followActions, params.actionType)
    if (!act) throw new Refusal(500, '参数错误')
    // Handlers without a reply return undefined, which becomes an empty object here.
    return act(player, otherPlayer(params.yUId), params.type) ?? {}
  },

  'u/update': update,

  's/renewpic': ({ params: { picKey = '' }, player }) => {
    // Accepts uploaded pictures only, whereas `update` also takes the app's own under /static.
    const picUrl = uploadedPicture(picKey)
    if (!picUrl) throw new Refusal(500, '图片不存在')
    setPortrait(player, picUrl)
    return { picKey, picUrl }
  },

  'u/updatesex': ({ params, player }) => {
    const account = accountOf(player)
    if (!account.canChangeSex) throw new Refusal(500, '性别只能修改一次')
    if (params.sex !== '1' && params.sex !== '2') throw new Refusal(500, '请选择性别')
    player.record.userBase.sex = Number(params.sex)
    account.canChangeSex = false
  },

  'u/idcard': ({ params: { realName = '', idCard = '' }, player }) => {
    if (!realName.trim()) throw new Refusal(500, '请填写姓名')
    // Characters 7 to 14 of the number are the birth date. The pattern has to match first, so that
    // `isDay` gets eight digits.
    if (!/^\d{17}[\dX]$/.test(idCard) || !isDay(idCard.slice(6, 14)))
      throw new Refusal(500, '身份信息不匹配，请核对后重试')
    const account = accountOf(player)
    // A repeated request succeeds but does nothing, so that the inviter is paid only once for this
    // player.
    if (account.hasRealName) return
    account.hasRealName = true
    payInviter(player)
  },

  'u/wallet': ({ player }) => ({
    coinNum: player.record.userAsset.coinNum,
    haveRecharge: accountOf(player).hasRecharged ? 1 : 0,
  }),

  'sync/status': ({ player }) => status(player),
  'sync/youngpass': setYoung,
  'sync/position': ({ params: { longitude, latitude }, player }) => {
    const [east, north] = [Number(longitude), Number(latitude)]
    // A missing or unreadable coordinate becomes NaN, and so does the sum; one test covers both.
    if (Number.isNaN(east + north)) throw new Refusal(500, '参数错误')
    player.record.userBase.position = nearestCity(east, north)
  },
  'g/completeteach': ({ player }) => {
    accountOf(player).needsTutorial = false
  },

  'sys/agoratoken': ({ params, player }) => {
    const { channelName = '', uid } = params
    // A token is given only for the player's own id and only for a channel that `rooms` admits the
    // player to. Without the first test, a player could ask for one under another's id.
    if (Number(uid) !== player.record.userBase.tolvaneId || !rooms.admits(player, channelName))
      throw new Refusal(403, '你不在该房间')
    return { accessToken: voiceToken(player, channelName) }
  },
}
