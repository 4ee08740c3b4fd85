/**
 * Holds Chinese chat texts for parties, grouped by the party's tag. `talkOf` joins the lines of
 * one tag with the common ones and adds answers, which are the same for every tag. The greetings
 * depend on no tag and are exported on their own.
 */
interface Talk {
  /** What the host has written on the notice board. */
  readonly notice: string
  readonly lines: readonly string[]
}

const common = [
  '刚下班，进来听听大家聊天',
  '房主今天声音真好听',
  '哈哈哈哈笑死我了',
  '麦上还有空位，想说话的快来',
  '外面在下雨，适合窝着听歌',
  '刚才那句谁说的，太有画面了',
  '新来的朋友晚上好',
  '我去倒杯水，马上回来',
  '这个房间的气氛我喜欢',
  '有人明天也休息吗',
  '先听会儿，等下再上麦',
  '送个花支持一下',
]

/**
 * The keys repeat the tags that `readPartyInfo` accepts. A tag added only there gets the talk of
 * 交友 without any error.
 */
const talks: Readonly<Record<string, Talk>> = {
  音乐: {
    notice: '今晚接歌：一人四句，唱完点下一位\n忘词的请大家吃糖葫芦',
    lines: [
      '再来一首！刚才那首太好听了',
      '下一首想听慢一点的',
      '这首我会，让我接',
      '副歌部分大家一起来',
      '吉他伴奏也太温柔了',
      '跑调也没关系，开心就好',
    ],
  },
  交友: {
    notice: '欢迎新朋友，先自我介绍再提一个问题\n不催麦，不查户口',
    lines: [
      '我养了两只猫，一只叫芝麻一只叫汤圆',
      '周末有人一起去爬山吗',
      '最近在追什么剧？求推荐',
      '你们那边今天冷不冷',
      '想找个固定队友一起玩',
      '我也喜欢做饭，最拿手番茄炒蛋',
    ],
  },
  互动: {
    notice: '轮流出题，只能回答“是”或“不是”\n猜中的人出下一题',
    lines: [
      '他认识那个人吗？',
      '和天气有关吗',
      '我好像猜到了，先不说',
      '给点提示吧',
      '不是吧，这都能反转',
      '下一题我来出',
    ],
  },
  婚礼: {
    notice: '感谢各位来见证\n上麦送一句祝福，红包稍后就到',
    lines: [
      '恭喜恭喜，百年好合！',
      '新娘子说两句呀',
      '沾沾喜气',
      '这对我从认识看到结婚，感动',
      '亲一个！亲一个！',
      '祝你们每天都像今天',
    ],
  },
}

export const greetings = ['晚上好呀', '来了来了，先占个座', '哇，新房间！', '被房名吸引进来的']

const answers = [
  '说得对！',
  '哈哈哈哈',
  '真的吗？展开讲讲',
  '我也这么觉得',
  '上麦来说嘛',
  '欢迎欢迎',
  '这个我有经验',
  '你好呀，第一次来吗',
]

/**
 * Common lines outnumber those of a tag: 音乐 has 6 of its own plus 12 common ones, 18 in all.
 */
export const talkOf = (tag: string): Talk & { readonly answers: readonly string[] } => {
  const { notice, lines } = talks[tag] ?? talks.交友
  return { notice, lines: [...lines, ...common], answers }
}
