import { weakMemoize } from '../../weakMemoize'
import { uploadedPicture } from '../../storage'
import { type Call, Refusal } from '../../world'
import type { Room, RoomOptions } from '../room'

/** Title, picture and popularity of a party in the lobby's lists. */
export interface PartyInfo {
  title: string
  tag: string
  /** Picture for the lists; "" = the host's portrait. */
  cover: string
  /** Popularity: rises with gifts, and slowly falls back to `usualHeat`. */
  heat: number
  readonly usualHeat: number
}

const cover = (name: string) => `/static/static1/home/party_${name}.jpg`

/**
 * Permanent parties. `robots` is the number of robots with a seat, including the host. The last
 * party has no host, and so one robot less.
 */
const permanentParties: [
  robots: number,
  title: string,
  tag: string,
  cover: string,
  heat: number,
][] = [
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

export const permanentRooms: readonly RoomOptions[] = permanentParties.map(([residents], i) => ({
  zId: firstNumber + i,
  hasRobotStoryteller: i < permanentParties.length - 1,
  residents: residents - 1,
  watchers: 2 * residents,
  isPermanent: true,
}))

export const infoOf = weakMemoize<Room, PartyInfo>(({ zId }) => {
  const [, title = '', tag = '交友', cover = '', heat = 0] =
    permanentParties[zId - firstNumber] ?? []
  return { title, tag, cover, heat, usualHeat: heat }
})

const heatOfOne = 10

/** Returns a party's popularity, which rises with gifts and the number of people. */
export const heatOf = (room: Room) => {
  const people = room.table.sitters.length + room.presence.activeSpectators(room.table).length
  return infoOf(room).heat + people * heatOfOne
}

const tags = ['交友', '音乐', '互动', '婚礼']

/** Reads title, tag and cover of a new party. The cover must be an uploaded picture or empty. */
export const readPartyInfo = ({ roomName = '', roomTag = '', roomPic = '' }: Call['params']) => {
  const title = roomName.trim()
  if (!title || title.length > 8) throw new Refusal(500, title ? '房名太长了' : '请输入房名!')
  if (!tags.includes(roomTag)) throw new Refusal(500, '请选择标签')
  const cover = roomPic && uploadedPicture(roomPic)
  if (cover === undefined) throw new Refusal(500, '封面不存在，请重新上传')
  return { title, tag: roomTag, cover }
}
