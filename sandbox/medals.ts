import type { AchievedMedal, MedalListReply, MedalNoticeItem } from '../src/records'
import { weakMemoize } from './weakMemoize'
import { site } from './site'
import { push } from './sockets'
import type { Player } from './world'

interface MedalDesign {
  readonly name: string
  readonly icon: string
  readonly colour: string
  readonly desc: string
  /** Number of actions for level 1. Level n takes n² times as many. */
  readonly first: number
  /** Whether the medal has only one level, because its action is possible only once. */
  readonly isSingle?: true
}

export const medalDesigns: readonly MedalDesign[] = [
  {
    name: '初来乍到',
    icon: 'castle',
    colour: '#8fb7ff',
    desc: '完善个人资料',
    first: 1,
    isSingle: true,
  },
  { name: '慷慨之心', icon: 'shining-heart', colour: '#ff7b93', desc: '送出礼物', first: 1 },
  { name: '初战告捷', icon: 'laurel-crown', colour: '#6fd08c', desc: '赢得游戏', first: 1 },
  { name: '常胜将军', icon: 'laurels-trophy', colour: '#ffcc4d', desc: '赢得50局游戏', first: 50 },
  {
    name: '先知之眼',
    icon: 'crystal-ball',
    colour: '#b79bff',
    desc: '以梅林身份获胜10局',
    first: 10,
  },
  {
    name: '致命一击',
    icon: 'broad-dagger',
    colour: '#ff6f5e',
    desc: '以刺客身份刺中梅林',
    first: 1,
  },
  {
    name: '女神眷顾',
    icon: 'lotus-flower',
    colour: '#ffa6d6',
    desc: '使用女神验人20次',
    first: 20,
  },
  { name: '人气之星', icon: 'star-medal', colour: '#ffd75e', desc: '拥有100位粉丝', first: 100 },
  { name: '酒馆常客', icon: 'beer-stein', colour: '#e8a33d', desc: '累计登录30天', first: 30 },
]

const highestLevel = 10

/** Returns the address of a medal's picture, for the emblems of families. */
export const medalPicture = (name: string): string =>
  pictureOf(medalDesigns.find((medal) => medal.name === name)!)

const pictureOf = (medal: MedalDesign, grey = false): string =>
  `${site.origin}/content/medal/${medal.icon}${grey ? '-grey' : ''}.png`

export const medalWall = ({ record }: Player): MedalListReply['medalList'] => ({
  achievedNum: record.userMedal.achievedNum,
  medalNum: medalDesigns.length,
  medal: medalDesigns.map((medal, index) => ({
    isAchieved: record.userMedal.achievedMedal.some(({ medalId }) => medalId === index + 1),
    colorPic: pictureOf(medal),
    grayPic: pictureOf(medal, true),
    medalDesc: medal.desc,
  })),
})

const countsOf = weakMemoize<Player, Map<number, number>>(() => new Map())

let lastNotice = 0

/** Counts actions towards a medal. Returns a notice if the player reaches a new level. */
export function countMedal(player: Player, id: number, more = 1): MedalNoticeItem | undefined {
  const { userMedal } = player.record
  const medal = medalDesigns[id - 1]
  const count = (countsOf(player).get(id) ?? 0) + more
  countsOf(player).set(id, count)
  const highest = medal.isSingle ? 1 : highestLevel
  const medalLevel = Math.min(highest, Math.floor(Math.sqrt(count / medal.first)))
  const old = userMedal.achievedMedal.find(({ medalId }) => medalId === id)
  if (medalLevel <= (old?.medalLevel ?? 0)) return
  const achieved: AchievedMedal = {
    medalId: id,
    medalName: medal.name,
    // A getter, because robots get medals before the servers' address is known.
    get medalPic() {
      return pictureOf(medal)
    },
    medalLevel,
  }
  const others = userMedal.achievedMedal.filter(({ medalId }) => medalId !== id)
  userMedal.achievedMedal = [achieved, ...others]
  userMedal.achievedNum = userMedal.achievedMedal.length
  lastNotice += 1
  return {
    id: lastNotice,
    color_pic: pictureOf(medal),
    medal_level: medalLevel,
    desc: medal.desc,
    surplus_num: medalLevel < highest ? medal.first * (medalLevel + 1) ** 2 - count : 0,
  }
}

/** Counts actions towards a medal. Notifies the player of a new level, and returns the notice. */
export function awardMedal(player: Player, id: number, more?: number): readonly MedalNoticeItem[] {
  const notice = countMedal(player, id, more)
  if (!notice) return []
  push(player, { event: 'MedalNotice', content: [notice] })
  return [notice]
}
