/*
 * Builds the speech of the storyteller game from tables of texts. Seats and phases become short
 * pieces in the narrator's voice; a role adds an introduction by the narrator and two closing
 * lines in its own voice. The position of a role in its table decides its file names, so a role
 * added in the middle would rename the files of the roles after it. Nothing is spoken yet at this
 * point: `make.ts` later calls `wav` of the sounds that it needs.
 */
import { lines, type Speaker } from '../speech'

/**
 * Split at spaces, because 十一 and 十二 have two characters. File names start with 1: `1` is 一号玩家 and
 * `12` is 十二号玩家.
 */
const seats = Object.fromEntries(
  '一 二 三 四 五 六 七 八 九 十 十一 十二'
    .split(' ')
    .map((number, index) => [`${index + 1}`, `${number}号玩家`]),
)

/** Announcements. The app plays several of them in a row, such as 昨夜, 三号玩家, 死亡. */
const phases = {
  game_start: '游戏开始。',
  night: '天黑了，请闭眼。',
  huairenhuren: '邪恶方，请互相认识。',
  evilFirst: '小恶魔，请记住不在场的身份。',
  toudu: '投毒者，请选择下毒的目标。',
  guanjia: '管家，请选择你要追随的人。',
  angur: '占卜师，请选择两名玩家查验。',
  jiandie: '间谍，请翻看魔法书。',
  xiaoemosharen: '小恶魔，请选择今晚的目标。',
  senglv: '僧侣，请选择你要保护的人。',
  shouyaren: '守鸦人，今夜你已死亡，请选择一名玩家查验身份。',
  day: '天亮了，请睁眼。',
  zuoye: '昨夜，',
  siwang: '死亡。',
  pinganye: '昨夜是平安夜。',
  qing: '请',
  kaishishunxufayan: '开始，顺序发言。',
  ziyoufayn: '现在自由发言，可以提名。',
  '9100': '请继续自由发言，处决就要开始。',
  timing: '提名',
  zibian: '请自辩。',
  startVote: '开始投票。',
  beichujue: '被处决。',
  pinganri: '今天无人被处决。',
  good_success: '善良方获胜！',
  bad_success: '邪恶方获胜！',
}

interface RoleLines {
  /**
   * Spoken only in front of `deal`, as in 你是男爵。你带来了两位外来者。 A role without `deal` is therefore not
   * named in its sounds.
   */
  readonly name: string
  /** Explains the role when it is dealt; undefined for the drunk, who must not know the role. */
  readonly deal?: string
  /** Texts that the role says after a victory of the good side, and of the evil side. */
  readonly good: string
  readonly evil: string
  /**
   * Speaks only `good` and `evil`. The narrator reads `deal`, since no speaker is passed for it.
   */
  readonly voice: Speaker
}

/**
 * Mainly the pitch tells these voices apart: it goes from 12 to 72, with the narrator at 42. `old`
 * is also the slowest.
 */
const low = { pitch: 12, speed: 175 }
const man = { pitch: 35, speed: 185 }
const woman = { pitch: 72, speed: 185 }
const old = { pitch: 22, speed: 160 }

/** Roles in the order of their ids, which start with 1. */
const roles: readonly RoleLines[] = [
  {
    name: '小恶魔',
    deal: '每晚杀死一名玩家，活到最后。',
    good: '可恶，竟然被你们找到了。',
    evil: '这座村子，归我了。',
    voice: low,
  },
  {
    name: '男爵',
    deal: '你带来了两位外来者。',
    good: '看来，我请错了客人。',
    evil: '欢迎光临，我的庄园。',
    voice: low,
  },
  {
    name: '投毒者',
    deal: '每晚选择一名玩家下毒。',
    good: '毒药，还是放少了。',
    evil: '味道怎么样？',
    voice: man,
  },
  {
    name: '猩红女郎',
    deal: '恶魔倒下时，由你接替。',
    good: '我还没来得及登场呢。',
    evil: '红色，最配胜利。',
    voice: woman,
  },
  {
    name: '间谍',
    deal: '每晚可以翻看魔法书。',
    good: '情报再多，也救不了恶魔。',
    evil: '你们的秘密，我全都知道。',
    voice: man,
  },
  { name: '酒鬼', good: '赢了？再来一杯！', evil: '原来，我一直在做梦。', voice: low },
  {
    name: '管家',
    deal: '每晚选择一位主人，跟随他投票。',
    good: '主人，晚餐准备好了。',
    evil: '抱歉，是我跟错了人。',
    voice: old,
  },
  {
    name: '隐士',
    deal: '你可能被当成邪恶的人。',
    good: '现在，你们相信我了吧。',
    evil: '我还是回山里去吧。',
    voice: old,
  },
  {
    name: '圣徒',
    deal: '千万不要被处决。',
    good: '愿光明与你们同在。',
    evil: '我早就说过，别碰我。',
    voice: man,
  },
  {
    name: '洗衣妇',
    deal: '你会知道，两人中谁是村民。',
    good: '洗干净了，真相大白。',
    evil: '有些污点，洗不掉了。',
    voice: woman,
  },
  {
    name: '图书管理员',
    deal: '你会知道，两人中谁是外来者。',
    good: '这一页，值得写进书里。',
    evil: '故事的结局，不该是这样。',
    voice: woman,
  },
  {
    name: '调查员',
    deal: '你会知道，两人中谁是爪牙。',
    good: '案子破了。',
    evil: '线索，断了。',
    voice: man,
  },
  {
    name: '厨师',
    deal: '你会知道，有几对坏人坐在一起。',
    good: '今晚，我请大家吃饭！',
    evil: '这锅汤，被人动过手脚。',
    voice: man,
  },
  {
    name: '共情者',
    deal: '每晚你会知道，邻座有几个坏人。',
    good: '我感觉到了，大家的喜悦。',
    evil: '我感觉到了，一阵寒意。',
    voice: woman,
  },
  {
    name: '占卜师',
    deal: '每晚选择两名玩家，看看有没有恶魔。',
    good: '水晶球里，一片光明。',
    evil: '水晶球，碎了。',
    voice: woman,
  },
  {
    name: '送葬者',
    deal: '你会知道，被处决的人是谁。',
    good: '今晚，终于可以休息了。',
    evil: '看来，我还有很多活要干。',
    voice: old,
  },
  {
    name: '僧侣',
    deal: '每晚保护一名玩家。',
    good: '善哉，善哉。',
    evil: '是我没有守住。',
    voice: old,
  },
  {
    name: '守鸦人',
    deal: '如果你在夜里死去，可以查验一个人。',
    good: '乌鸦，飞回来了。',
    evil: '乌鸦，不再说话了。',
    voice: low,
  },
  {
    name: '圣女',
    deal: '第一个提名你的村民，会被处决。',
    good: '光明属于我们。',
    evil: '愿你们安息。',
    voice: woman,
  },
  {
    name: '杀手',
    deal: '白天你有一次机会，射杀恶魔。',
    good: '一枪，就够了。',
    evil: '我的子弹，打偏了。',
    voice: man,
  },
  { name: '士兵', deal: '恶魔杀不死你。', good: '任务完成！', evil: '阵地，失守了。', voice: man },
  {
    name: '市长',
    deal: '剩下三人而无人被处决，你们就赢。',
    good: '我宣布，全村放假一天！',
    evil: '我辞职。',
    voice: old,
  },
]

/**
 * Other games have files like `game_start` too. The folder keeps the paths apart, and `make.ts`
 * throws if two sounds share a path.
 */
const folder = 'gamecMusic'

export const storytellerLines = [
  ...lines(folder, { ...seats, ...phases }),
  ...roles.flatMap(({ name, deal, good, evil, voice }, index) => {
    // The third role gets `Role-3-4000`, `Role-3-15000-1` and `Role-3-15000-2`. As `make.ts`
    // filters by a part of the path, `Role-1` also selects Role-10 to Role-19, but `Role-1-`
    // selects only the first role.
    const stem = `Role-${index + 1}`
    return [
      ...(deal ? lines(folder, { [`${stem}-4000`]: `你是${name}。${deal}` }) : []),
      ...lines(folder, { [`${stem}-15000-1`]: good, [`${stem}-15000-2`]: evil }, voice),
    ]
  }),
]
