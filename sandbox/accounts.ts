import type { UserOutcome, UserRecord } from '../src/records'
import { now } from './clock'
import { type Guesses, noGuesses } from './guesses'
import { inviteQrCode } from './inviteCode'
import { weakMemoize } from './weakMemoize'
import { newKey, type Mutable, type Player, players } from './world'

/** What the servers know of a player besides the record that they send. */
export interface Account {
  /** dialling code and number, digits only */
  phone: string
  /** verified identities of WeChat, QQ and Apple, such as "wx:…" */
  readonly identities: Set<string>
  deviceId: string
  registeredAt: number
  profileComplete: boolean
  needsTutorial: boolean
  canChangeSex: boolean
  hasRealName: boolean
  /** salted hash of the teen-mode password; empty = teen mode is off */
  youngPass: string
  readonly youngGuesses: Guesses
  offeredWechat: boolean
  usedInviteCode: boolean
  invitedBy?: Player
  hasRecharged: boolean
  readonly follows: Set<Player>
  /** Whom he ever followed: each counts once for the tasks. */
  readonly met: Set<Player>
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
  met: new Set(),
  blocked: new Set(),
}))

/** Those whom a player follows and who follow him back. */
export const friendsOf = (player: Player): Player[] =>
  [...accountOf(player).follows].filter((other) => accountOf(other).follows.has(player))

export const levelStart = (level: number): number => 10 * level * (level - 1)

export const highestLevel = 18

/** Level and record of a player with that much experience. */
export function outcome(experience: number, totalNum: number, winNum: number): UserOutcome {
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

/** Makes a player; nobody is signed in as him yet. */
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
      // The address is known once the server runs.
      get inviteQrcode() {
        return inviteQrCode(this.tolvaneId)
      },
      creditScore: 100,
      equipAvatarFrame: '',
      equipAvatarFrameIndex: '',
      equipAvatarFrameIsSvga: 0,
    },
    userOutcome: outcome(given.experience ?? 0, given.games ?? 0, given.wins ?? 0),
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

/** The operator's own account, number 100000: the first one made. */
export const service = createPlayer({
  nickName: 'Morvanti官方客服',
  sex: 0,
  portrait: '/static/logo.png',
  isBot: true,
})
