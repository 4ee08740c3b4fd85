import { toast } from '@/kit'
import { StoryRole, type TakenSeat } from '@/records'
import { seatOf } from '@/room/storyteller/seatRules'
import { useGame } from '@/store'
import { playSelect } from '@/utils/tap'

/** Action that a role takes on chosen players. */
export interface Skill {
  readonly actionType: string
  readonly seatParameter: 'ySeqId' | 'selectSeqId' | 'selectSeqIds'
  readonly prompt: string
  /** Path of the picture on the chosen seats. */
  readonly icon: string
  readonly count?: number
  readonly canTargetDead?: boolean
  readonly canTargetSelf?: boolean
  /** Whether the reply contains information for the player, e.g. the role of the chosen player. */
  readonly learns?: boolean
}

const icon = (id: number) => `/static/static1/gameC/skillIcon/${id}.png`
export const readyIcon = '/static/static1/game/ready_icon.png'

/** Skills by role id. */
export const skills: Readonly<Record<number, Skill>> = {
  [StoryRole.demon]: {
    actionType: 'ostraveldevilkill',
    seatParameter: 'ySeqId',
    prompt: '今夜请选择杀死一名玩家',
    icon: icon(1),
    canTargetSelf: true,
  },
  [StoryRole.poisoner]: {
    actionType: 'ostravelpoisoning',
    seatParameter: 'ySeqId',
    prompt: '请选择一名玩家投毒',
    icon: icon(3),
  },
  [StoryRole.butler]: {
    actionType: 'ostravelbutlerselect',
    seatParameter: 'selectSeqId',
    prompt: '请选择今天你跟随的玩家 （该玩家不投票的轮次你的投票无效）',
    icon: icon(17),
  },
  [StoryRole.diviner]: {
    actionType: 'ostraveldivinerselect',
    seatParameter: 'selectSeqIds',
    prompt: '请选择两名玩家查验身份',
    icon: readyIcon,
    count: 2,
    canTargetDead: true,
    canTargetSelf: true,
    learns: true,
  },
  [StoryRole.monk]: {
    actionType: 'ostravelclergyselect',
    seatParameter: 'ySeqId',
    prompt: '请选择今夜你守护的玩家',
    icon: icon(17),
  },
  [StoryRole.crowKeeper]: {
    actionType: 'ostravelcrowkeeperselect',
    seatParameter: 'selectSeqId',
    prompt: '今夜你已死亡，选择一名玩家查验身份',
    icon: readyIcon,
    canTargetDead: true,
    learns: true,
  },
  [StoryRole.killer]: {
    actionType: 'ostravelkillerskill',
    seatParameter: 'ySeqId',
    prompt: '请选择杀死一名玩家',
    icon: icon(StoryRole.killer),
  },
}

/** Returns the skill of the role in the skill panel; undefined if that role chooses no players. */
export const currentSkill = () => skills[useGame().roleInfo?.roleId ?? 0] as Skill | undefined

export const canTarget = (user: TakenSeat) => {
  const skill = useGame().skillSelection && currentSkill()
  if (!skill) return false
  return (skill.canTargetDead || !user.userGame?.isDie) && (skill.canTargetSelf || !user.isSelf)
}

/**
 * Chooses a target. If the skill needs only one target, the new one replaces the old one.
 * Otherwise, a second tap on a target removes it.
 */
export const pickTarget = (user: TakenSeat) => {
  const game = useGame()
  const { count = 1 } = currentSkill()!
  const chosen = game.selectCharacter
  const seat = seatOf(user)
  playSelect()
  if (count === 1) game.setSelectCharacter([seat])
  else if (chosen.includes(seat)) game.setSelectCharacter(chosen.filter((other) => other !== seat))
  else if (chosen.length < count) game.setSelectCharacter([...chosen, seat])
}

/** Returns whether enough targets are chosen. If not, a toast says what is missing. */
export const checkTargetCount = () => {
  const { selectCharacter, roleInfo } = useGame()
  const { count = 1, prompt } = currentSkill()!
  if (selectCharacter.length >= count) return true
  toast(roleInfo?.roleId === StoryRole.diviner ? '占卜师必须验两个玩家' : prompt)
  return false
}
