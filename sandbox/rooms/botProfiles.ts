/*
 * Derives every field of a robot's profile from one running count, without random numbers. The
 * generator never ends, so callers take as many profiles as they need.
 */
import type { NewPlayer } from '../accounts'
import { cityOf } from '../cities'

const women =
  '晚风酿酒 小狐狸不困 栗子茶 月光邮差 橘子汽水 半糖主义 青柠小姐 云朵收藏家 迟到的猫 薄荷糖 星野 听雨 白桃乌龙 今天也要赢 南瓜马车 冬日暖炉'.split(
    ' ',
  )
const men =
  '老船长 铁匠阿木 北城骑士 夜航船 沉默的证人 好人一张脸 打更人 酒馆老板 第七张牌 不眨眼 山海 逻辑怪 风吹麦浪 半夜敲钟人 守夜人小陈 一票定乾坤'.split(
    ' ',
  )
const signatures = [
  '',
  '我真的是忠臣',
  '发言三十秒，思考一整晚',
  '今晚来一局？',
  '只信票型不信人',
  '',
]

/** Endings for names that are used again, so that robots have different names. */
const endings = ['本人', '在线', '呀', '不在家', '的朋友', '酱', '同学', '先来了', '很忙']

/** Yields profiles for robots, women and men in turn, with portraits and statistics. */
export function* botProfiles(): Generator<NewPlayer, never> {
  for (let count = 0; ; count++) {
    const isWoman = count % 2 === 0
    const names = isWoman ? women : men
    const turn = Math.floor(count / 2)
    const round = Math.floor(turn / names.length)
    // The first 16 names of each list stay plain. Count 32 gives turn 16 and round 1, so the first
    // woman's name returns with ending (64 + 1) % 9 = 2. Each further round moves a name's ending
    // by 65 % 9 = 2 places, so it meets all nine endings before one repeats.
    const ending = round ? endings[(turn * 4 + round) % endings.length] : ''
    const games = 20 + ((count * 37) % 300)
    yield {
      nickName: names[turn % names.length] + ending,
      sex: isWoman ? 2 : 1,
      portrait: `/static/static1/AIHead/${isWoman ? 'nv' : 'nan'}/${1 + ((turn * 7) % 60)}.jpg`,
      signature: signatures[count % signatures.length],
      position: cityOf(count),
      experience: games * 16,
      games,
      wins: Math.floor(games * (0.4 + (count % 5) * 0.05)),
      charm: (count * 173) % 5000,
      isBot: true,
    }
  }
}
