import { lines, type Speaker } from '../speech'

const teacher: Speaker = { pitch: 60, speed: 185 }

/**
 * One text for each picture of the tutorial (`art/tables/lessons.ts`), two for the first. The time
 * for which the app shows each picture is in `gameTutorial.vue`. It should be about five seconds
 * longer than the speech, so that the player has time to look.
 */
export const tutorialLines = lines(
  'static1/tutorial',
  {
    'tutorial1-1': '欢迎入座！我来教你怎么玩，点一下就继续。',
    'tutorial1-2':
      '这是一张圆桌，也是一场靠发言和推理，找出同伴的游戏。开局时，每人会拿到一个秘密身份。',
    tutorial2: '玩家分成两个阵营。好人想完成任务，坏人想让任务失败。',
    tutorial3:
      '先看好人，他们人数更多，但是大多互不认识。梅林看得见坏人，但是不能说得太明白。派西维尔知道谁可能是梅林，要替他打掩护。忠臣什么也看不见，只能听大家发言，靠推理找出同伴。',
    tutorial4: '再看坏人。坏人不多，但是彼此认识。莫甘娜会假扮梅林，刺客要在最后找出梅林。',
    tutorial5:
      '一局最多做五个任务。三个任务成功，好人领先。三个任务失败，坏人马上获胜。所以每一次任务由谁去做，非常重要。房间上方的五面盾牌，写着每个任务需要几个人，也会记下成功和失败。点一下盾牌，能看到投票记录。',
    tutorial6:
      '每一轮都有一位队长。队长点一点座位，挑选做任务的队员。盾牌上写着需要几个人。队长自己也可以去。选谁，就是相信谁。',
    tutorial7: '轮到你时，打开麦克风，说说你信任谁。',
    tutorial8:
      '大家说完以后，队长确认队伍，所有人同时投票。投票的时候，谁也看不见别人的选择。同意的人超过一半，队伍就能出发。如果你觉得队伍里有坏人，就投反对票。投票结果会公开，谁同意，谁反对，都是重要的线索。',
    tutorial9:
      '同意的人不到一半，这支队伍就解散。下一位玩家当队长，重新挑选队员。同一个任务连续五次没有通过，坏人马上获胜。',
    tutorial10:
      '队伍出发后，队员暗中出一张牌。好人只能出成功，坏人可以出成功，也可以出失败。坏人常常先出成功，骗取大家的信任，等到关键的任务再动手。',
    tutorial11: '哪怕有一张失败票，任务就会失败。没有人知道是谁出的。这时候，队员个个都有嫌疑。',
    tutorial12:
      '人多的时候，还有一位女神。她可以查看一名玩家的阵营。说真话，还是说假话，由她自己决定。被查的人，会接着当女神。',
    tutorial13:
      '好人完成三个任务，离胜利还差一步：千万别让坏人认出梅林。所以梅林说话要小心，别的好人也要替他打掩护，让坏人猜不出来。',
    tutorial14:
      '最后，坏人一起商量，由刺客选出他心中的梅林。刺对了，坏人反败为胜。刺错了，好人就真正赢了。',
    tutorial15:
      '准备好了吗？点一下屏幕回到大厅，在热门房间里找一张桌子，点一下加入，就能和大家边说边玩！',
  },
  teacher,
)
