import { lines, type Speaker } from '../speech'

const teacher: Speaker = { pitch: 60, speed: 185 }

/**
 * One clip explains one picture (art/tables/lessons.ts; the first has two). The page shows the next
 * one after a fixed time: the comment is the longest that a clip may take, in seconds.
 */
export const tutorialLines = lines(
  'static1/tutorial',
  {
    /* 9 */ 'tutorial1-1': '欢迎入座！我来教你怎么玩。',
    /* 14 */ 'tutorial1-2':
      '这是一张圆桌，也是一场靠发言和推理，找出同伴的游戏。开局时，每人会拿到一个秘密身份。',
    /* 11 */ tutorial2: '玩家分成两个阵营。好人想完成任务，坏人想让任务失败。',
    /* 27 */ tutorial3:
      '先看好人。梅林看得见坏人，但是不能说得太明白。派西维尔知道谁可能是梅林，要替他打掩护。忠臣什么也看不见，只能听大家发言，靠推理找出同伴。',
    /* 14 */ tutorial4: '再看坏人。坏人彼此认识。莫甘娜会假扮梅林，刺客要在最后找出梅林。',
    /* 28 */ tutorial5:
      '一局最多做五个任务。三个任务成功，好人领先。三个任务失败，坏人马上获胜。所以每一次任务由谁去做，非常重要。房间上方的五面盾牌，写着每个任务需要几个人，也会记下成功和失败。',
    /* 17 */ tutorial6:
      '每一轮都有一位队长。队长点一点座位，挑选做任务的队员。盾牌上写着需要几个人。',
    /* 9 */ tutorial7: '轮到你时，打开麦克风发言。',
    /* 28 */ tutorial8:
      '大家说完以后，队长确认队伍，所有人同时投票。同意的人超过一半，队伍就能出发。如果你觉得队伍里有坏人，就投反对票。投票结果会公开，谁同意，谁反对，都是重要的线索。',
    /* 17 */ tutorial9: '同意的人不到一半，这支队伍就解散。下一位玩家当队长，重新挑选队员。',
    /* 20 */ tutorial10:
      '队伍出发后，队员暗中出一张牌。好人只能出成功，坏人可以出成功，也可以出失败。',
    /* 14 */ tutorial11: '哪怕有一张失败票，任务就会失败。没有人知道是谁出的。',
    /* 19 */ tutorial12:
      '人多的时候，还有一位女神。她可以查看一名玩家的阵营。说真话，还是说假话，由她自己决定。',
    /* 18 */ tutorial13: '好人完成三个任务，离胜利还差一步：千万别让坏人认出梅林。',
    /* 17 */ tutorial14: '最后，坏人一起商量，由刺客选出他心中的梅林。刺对了，坏人反败为胜。',
    /* until a tap */ tutorial15: '准备好了吗？点一下屏幕回到大厅，找张桌子坐下吧！',
  },
  teacher,
)
