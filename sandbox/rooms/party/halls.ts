import { weakMemoize } from '../../weakMemoize'
import { uploadedPicture } from '../../storage'
import { type Call, Refusal } from '../../world'
import type { Room, RoomOptions } from '../room'

/** What a party room shows in the lists besides its people. */
export interface Hall {
  title: string
  tag: string
  /** Without one the host's portrait stands in its place. */
  cover: string
  /** Gifts warm it up; it cools down to the usual. */
  heat: number
  readonly usualHeat: number
}

const cover = (name: string) => `/static/static1/home/party_${name}.jpg`

/** Parties that always go on: robots, title, tag, cover, heat. The last one has no host. */
const standing: [robots: number, title: string, tag: string, cover: string, heat: number][] = [
  [8, '周五歌会·接歌就上麦', '音乐', cover('songs'), 128_640],
  [7, '深夜电台，听你说', '交友', cover('radio'), 46_210],
  [7, '海龟汤推理夜', '互动', cover('riddles'), 38_905],
  [6, '', '交友', '', 21_774],
  [6, '老陈的吉他铺子', '音乐', cover('guitar'), 19_320],
  [5, '下午茶闲聊', '交友', cover('tea'), 12_088],
  [5, '', '互动', '', 9_650],
  [8, '阿木和小满的婚礼', '婚礼', cover('wedding'), 8_816],
  [4, '抱抱充电站', '交友', '', 5_203],
  [3, '电影台词接龙', '互动', cover('films'), 3_470],
  [3, '连麦自习室', '交友', cover('study'), 1_925],
  [2, '', '音乐', '', 866],
  [2, '晚安故事', '交友', cover('stories'), 310],
  [2, '等一位房主', '互动', cover('riddles'), 120],
]

const firstNumber = 7001

export const standingRooms: readonly RoomOptions[] = standing.map(([residents], i) => ({
  zId: firstNumber + i,
  hasRobotStoryteller: i < standing.length - 1,
  residents: residents - 1,
  watchers: 2 * residents,
  isPermanent: true,
}))

export const hallOf = weakMemoize<Room, Hall>(({ zId }) => {
  const [, title = '', tag = '交友', cover = '', heat = 0] = standing[zId - firstNumber] ?? []
  return { title, tag, cover, heat, usualHeat: heat }
})

const heatOfOne = 10

/** How much goes on at a party: its people, and what they have given lately. */
export const heatOf = (room: Room) => {
  const people = room.table.sitters.length + room.presence.activeSpectators(room.table).length
  return hallOf(room).heat + people * heatOfOne
}

const tags = ['交友', '音乐', '互动', '婚礼']

/** What the founder chose; his cover has to be a picture that was uploaded. */
export const readHall = ({ roomName = '', roomTag = '', roomPic = '' }: Call['params']) => {
  const title = roomName.trim()
  if (!title || title.length > 8) throw new Refusal(500, title ? '房名太长了' : '请输入房名!')
  if (!tags.includes(roomTag)) throw new Refusal(500, '请选择标签')
  const cover = roomPic && uploadedPicture(roomPic)
  if (cover === undefined) throw new Refusal(500, '封面不存在，请重新上传')
  return { title, tag: roomTag, cover }
}
