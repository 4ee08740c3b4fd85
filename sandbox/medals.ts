import type { MedalNoticeItem } from '../src/records'
import { site } from './site'
import { push } from './sockets'
import type { Player } from './world'

interface MedalDesign {
  readonly name: string
  readonly icon: string
  readonly colour: string
  readonly desc: string
}

export const medalDesigns: readonly MedalDesign[] = [
  { name: '初来乍到', icon: 'castle', colour: '#8fb7ff', desc: '完善个人资料' },
  { name: '慷慨之心', icon: 'shining-heart', colour: '#ff7b93', desc: '送出第一份礼物' },
  { name: '初战告捷', icon: 'laurel-crown', colour: '#6fd08c', desc: '赢得第一局游戏' },
  { name: '常胜将军', icon: 'laurels-trophy', colour: '#ffcc4d', desc: '累计赢得50局游戏' },
  { name: '先知之眼', icon: 'crystal-ball', colour: '#b79bff', desc: '以梅林身份获胜10局' },
  { name: '致命一击', icon: 'broad-dagger', colour: '#ff6f5e', desc: '以刺客身份刺中梅林' },
  { name: '女神眷顾', icon: 'lotus-flower', colour: '#ffa6d6', desc: '使用女神验人20次' },
  { name: '人气之星', icon: 'star-medal', colour: '#ffd75e', desc: '拥有100位粉丝' },
  { name: '酒馆常客', icon: 'beer-stein', colour: '#e8a33d', desc: '累计登录30天' },
]

const pictureOf = (medal: MedalDesign, grey = false): string =>
  `${site.origin}/content/medal/${medal.icon}${grey ? '-grey' : ''}.png`

export const medalWall = ({ record }: Player): object => ({
  achievedNum: record.userMedal.achievedNum,
  medalNum: medalDesigns.length,
  medal: medalDesigns.map((medal, index) => ({
    isAchieved: record.userMedal.achievedMedal.some(({ medalId }) => medalId === index + 1),
    colorPic: pictureOf(medal),
    grayPic: pictureOf(medal, true),
    medalDesc: medal.desc,
  })),
})

/** Adds a medal to the player's record, unless he has it. */
export function addMedal({ record }: Player, id: number): MedalNoticeItem | undefined {
  const { userMedal } = record
  const medal = medalDesigns[id - 1]
  if (!medal || userMedal.achievedMedal.some(({ medalId }) => medalId === id)) return undefined
  const color_pic = pictureOf(medal)
  userMedal.achievedMedal.push({
    medalId: id,
    medalName: medal.name,
    medalPic: color_pic,
    medalLevel: 1,
  })
  userMedal.achievedNum += 1
  return { id, color_pic, medal_level: 1, desc: medal.desc, surplus_num: 0 }
}

/** Gives a medal; the player hears of it at once or with his next connection. */
export function awardMedal(player: Player, id: number): readonly MedalNoticeItem[] {
  const notice = addMedal(player, id)
  if (!notice) return []
  push(player, { event: 'MedalNotice', content: [notice] })
  return [notice]
}
