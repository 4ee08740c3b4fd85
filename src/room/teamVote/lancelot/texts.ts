/*
 * Holds the wording of Lancelot games as plain data, which the `lancelot` variant passes on as its
 * role texts and strategies. The role texts start as a copy of the ordinary ones, and later keys
 * win, so the overrides must stay below the spread. Entries 3, 4 and 8 spread their ordinary entry
 * again, since an override replaces the whole entry and would drop its other fields. Entries 12
 * and 13 are written out in full. Roles without an override share their objects with `roleTexts`,
 * so a change there shows up here too.
 */
import { type RoleText, type Strategy, roleTexts } from '../roleSheet/texts'

/**
 * Shared by entries 12 and 13, so it must not name a side: either Lancelot may be good or evil,
 * depending on the swaps so far.
 */
const info = '你是兰斯洛特，你需要根据每轮的变化判断自己属于什么阵营'

/** Role texts. Lancelot games have no assassin: Morgana's choice decides the assassination. */
export const lancelotTexts: Readonly<Record<number, RoleText>> = {
  ...roleTexts,
  3: {
    ...roleTexts[3],
    otherContent:
      '先听两个人的发言，再决定相信谁。认出梅林以后，不妨装成梅林的样子，让莫甘娜把刀留给你。',
  },
  4: {
    ...roleTexts[4],
    skill: '派西维尔可能把你当成梅林。坏人落败时，由你指认梅林。梅林能看到你。',
  },
  8: {
    ...roleTexts[8],
    otherContent:
      '认真听每一次发言，对照每一次投票。你也可以故意表现得很有把握，让莫甘娜误以为你是梅林。',
  },
  12: {
    info,
    skill: '你的初始身份是好人，当你变为坏人时，进入队伍只能出坏票',
    otherTitle: '好人阵营的搅局者。',
    otherContent:
      '你只知道自己的身份，而且你的阵营随时可能改变。进入任务队伍时，必须按当前的阵营出票。',
  },
  13: {
    info,
    skill: '你的初始身份是坏人，当你变为好人时，进入队伍只能出好票',
    otherTitle: '坏人阵营的搅局者。',
    otherContent:
      '你只知道自己的身份，而且你的阵营随时可能改变。进入任务队伍时，必须按当前的阵营出票。梅林和坏人能看到你，你却不认识他们。',
  },
}

/** Advice for each role, evil roles first. */
export const lancelotStrategies: readonly Strategy[] = [
  {
    isBad: true,
    name: '莫甘娜',
    text: '--最后一刀握在你的手里',
    content: [
      '没有刺客，由你指认梅林。从第一轮起就记下谁总能避开坏人。',
      '像梅林那样发言，派西维尔分不清你们两个。',
      '先看清互换的任务：坏兰变成好人以后，他的坏票就没有了。',
      '宝剑在你手里时，可以把一张好票变成坏票，但大家都会看到你砍了谁。',
      '讨论刺杀时多听黑老大的判断，他不会被梅林看到，常常听得更清楚。',
    ],
  },
  {
    isBad: true,
    name: '坏兰斯洛特',
    text: '--今天的坏人，明天的好人',
    content: ['先看盾牌上的互换标记。还是坏人时你只能出坏票，进队之前要想好后果。'],
  },
  {
    isBad: true,
    name: '黑老大',
    text: '--梅林看不到的那个人',
    content: [
      '前两次任务出好票，把信任留到关键的一轮。',
      '同伴当队长时争取宝剑，持剑的人能改变任务的结果。',
      '有你在场就有女神。尽早说清自己的立场，别等女神来查。',
    ],
  },
  {
    isBad: true,
    name: '奥伯伦',
    text: '--独行的人也有自己的路',
    content: [
      '你不认识同伴，把自己当成忠臣来发言，反而最自然。',
      '任务出现坏票以后，想一想队里还有谁，那个人多半就是同伴。',
      '保护轮需要两张坏票，看准机会再出手。',
    ],
  },
  {
    isBad: false,
    name: '忠臣',
    text: '--票型不会说谎',
    content: [
      '把宝剑交给最信任的队员，坏票出现时他可以补救。',
      '互换之后重新盘点：原来的好兰斯洛特现在可能是坏人。',
    ],
  },
  {
    isBad: false,
    name: '梅林',
    text: '--看得见，更要藏得住',
    content: [
      '你看到的坏人里有坏兰斯洛特，互换以后他会站到好人一边。',
      '你看不到黑老大，任务失败时先想到他。',
      '不要直接报出坏人，用“这个发言有问题”来代替。',
      '找到派西维尔，让他替你说出答案。',
    ],
  },
  {
    isBad: false,
    name: '好兰斯洛特',
    text: '--守住自己，也提防自己',
    content: ['互换以后你只能出坏票。想帮好人，就在那几轮留在队伍外面。'],
  },
  {
    isBad: false,
    name: '派西维尔',
    text: '--认对一个人，赢下一局棋',
    content: [
      '两个人里，谁的判断被任务结果证明是对的，谁就更像梅林。',
      '莫甘娜也在假装梅林，看谁在互换以后改了口风。',
      '认出梅林以后不要时时附和他，那样莫甘娜也会找到他。',
      '主动表现得像梅林，让坏人在最后一刻犹豫。',
      '当队长时把宝剑交给你认出的梅林，或者他信任的人。',
    ],
  },
]
