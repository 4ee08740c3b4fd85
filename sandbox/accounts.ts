import type { UserOutcome, UserRecord } from '../src/records'
import { now } from './clock'
import { type Guesses, noGuesses } from './guesses'
import { inviteQrCode } from './inviteCode'
import { weakMemoize } from './weakMemoize'
import { newKey, type Mutable, type Player, players } from './world'

/** Data that the servers store about a player, besides the `UserRecord` that they send. */
export interface Account {
  /** Phone number with its dialling code, digits only. */
  phone: string
  /** Verified identities of WeChat, QQ and Apple, such as "wx-…". */
  readonly identities: Set<string>
  deviceId: string
  registeredAt: number
  profileComplete: boolean
  needsTutorial: boolean
  canChangeSex: boolean
  hasRealName: boolean
  /** Salted hash of the teen-mode password; "" = teen mode is off. */
  youngPass: string
  readonly youngGuesses: Guesses
  offeredWechat: boolean
  usedInviteCode: boolean
  invitedBy?: Player
  hasRecharged: boolean
  readonly follows: Set<Player>
  /** Players whom this player has ever followed: following them again doesn't count for tasks. */
  readonly everFollowed: Set<Player>
  readonly blocked: Set<Player>
}

export const accountOf = weakMemoize<Player, Account>(() => ({
  phone: '',
  identities: new Set(),
  deviceId: '',
  registeredAt: now(),
  profileComplete: true,
  needsTutorial: false,
  canChangeSex: true,
  hasRealName: true,
  youngPass: '',
  youngGuesses: noGuesses(),
  offeredWechat: false,
  usedInviteCode: false,
  hasRecharged: true,
  follows: new Set(),
  everFollowed: new Set(),
  blocked: new Set(),
}))

/** Returns the players whom `player` follows and who follow back. */
export const friendsOf = (player: Player): Player[] =>
  [...accountOf(player).follows].filter((other) => accountOf(other).follows.has(player))

export const levelStart = (level: number): number => 10 * level * (level - 1)

export const highestLevel = 18

/** Returns a player's statistics. The level depends on the experience. */
export function statisticsFor(experience: number, totalNum: number, winNum: number): UserOutcome {
  let level = 1
  while (level < highestLevel && experience >= levelStart(level + 1)) level += 1
  return {
    experience,
    experienceFromLast: levelStart(level),
    experienceToNext: levelStart(level + 1),
    expLevel: `Lv.${level}`,
    expLevelNum: level,
    totalNum,
    winNum,
    loseNum: totalNum - winNum,
    winRate: `${(totalNum ? (winNum / totalNum) * 100 : 0).toFixed(1)}%`,
  }
}

export function addCharm({ record }: Player, points: number): void {
  const charmNum = record.userAsset.charmNum + points
  const level = Math.floor(Math.sqrt(charmNum / 100))
  Object.assign(record.userAsset, {
    charmNum,
    charmLevelNum: level,
    charmLevel: `Lv.${level}`,
    charmToNext: 100 * (level + 1) ** 2,
  })
}

let lastId = 99_999

export interface NewPlayer {
  readonly nickName?: string
  readonly sex?: number
  readonly portrait?: string
  readonly signature?: string
  readonly position?: string
  readonly experience?: number
  readonly games?: number
  readonly wins?: number
  readonly coins?: number
  readonly goldCoins?: number
  readonly charm?: number
  readonly isBot?: boolean
}

/** Creates a player, who isn't signed in yet. */
export function createPlayer(given: NewPlayer = {}): Player {
  const uId = newKey()
  lastId += 1
  const portrait = given.portrait ?? '/static/static1/AIHead/nan/1.jpg'
  const record: Mutable<UserRecord> = {
    userBase: {
      tolvaneId: lastId,
      UId: uId,
      yUId: newKey(),
      sex: given.sex ?? 1,
      family_id: 0,
      nickName: given.nickName ?? `旅人${lastId}`,
      signature: given.signature ?? '',
      birtyday: '',
      position: given.position ?? '',
      portraitUrl: portrait,
      cdnPortraitUrl: portrait,
      // A getter, because the servers' address is only known once they run.
      get inviteQrcode() {
        return inviteQrCode(this.tolvaneId)
      },
      creditScore: 100,
      equipAvatarFrame: '',
      equipAvatarFrameIndex: '',
      equipAvatarFrameIsSvga: 0,
    },
    userOutcome: statisticsFor(given.experience ?? 0, given.games ?? 0, given.wins ?? 0),
    userAsset: {
      coinNum: given.coins ?? 0,
      goldCoinNum: given.goldCoins ?? 0,
      wealthNum: 0,
      charmNum: 0,
      charmToNext: 100,
      charmLevel: 'Lv.0',
      charmLevelNum: 0,
    },
    userFollow: { hasFollow: 0, hasFollowed: 0, followNum: 0, fansNum: 0 },
    userMedal: { achievedNum: 0, achievedMedal: [] },
  }
  const player: Player = { uId, isBot: given.isBot ?? false, signedIn: false, record }
  addCharm(player, given.charm ?? 0)
  players.set(uId, player)
  return player
}

export const findAccount = (matches: (account: Account) => boolean): Player | undefined =>
  [...players.values()].find((player) => matches(accountOf(player)))

/** Account of the operator's customer service. It is created first, so its number is 100000. */
export const service = createPlayer({
  nickName: 'Morvanti官方客服',
  sex: 0,
  portrait: '/static/logo.png',
  isBot: true,
})
