import { AutoStorytellerPhase as Phase } from '@/records'
import { roleOf } from '@/room/storyteller/roles'
import { crowKeeper, diviner, skills } from './skills'

export interface NightRole {
  /** As the player sees it: the drunkard takes steps that are not his. */
  readonly role: number
  readonly isDead: boolean
  readonly diedTonight: boolean
}

/** What a phase of the night brings a player. */
export interface NightStep {
  readonly tip?: string
  /** In the skill panel; without it there is none. */
  readonly prompt?: string
  /** The call whose answer takes the prompt's place. */
  readonly question?: string
  /** He chooses players. */
  readonly picks?: boolean
}

const butler = 7
const spy = 5
const magicBook = 'ostravelmagicbook'

const firstQuestions: Readonly<Record<number, string>> = {
  1: 'ostraveldevilcampskil',
  10: 'ostravelwasherwomanskill',
  11: 'ostravellibrarianskill',
  12: 'ostravelinvestigatorskill',
  13: 'ostravelcookskill',
  14: 'ostravelsympathizersskill',
}
const laterQuestions: Readonly<Record<number, string>> = {
  [spy]: magicBook,
  14: 'ostravelsympathizersskill',
  16: 'ostravelmournerskill',
}

const actsFirst = [1, 3, 4, 17]
const actsLater = [spy, butler, 14, diviner, 16, crowKeeper]

const dead = '玩家死亡无法发动技能'
const untilDawn = '等待天亮'

const pick = (role: number): NightStep => ({ prompt: skills[role].prompt, picks: true })
const learn = (role: number, question: string): NightStep => ({
  tip: `${roleOf(role)!.roleName}获取信息`,
  prompt: '',
  question,
})

const firstInformation = ({ role }: NightRole): NightStep => {
  if (firstQuestions[role]) return learn(role, firstQuestions[role])
  if (role === butler) return { ...pick(role), tip: '管家发动技能' }
  if (role === diviner) return { ...pick(role), tip: '占卜师发动技能' }
  // The poisoner has had his turn, the spy's comes next.
  return { tip: untilDawn, prompt: role === 3 || role === spy ? undefined : '首夜无法发动技能' }
}

const laterActions = ({ role, isDead }: NightRole): NightStep => {
  if (!actsFirst.includes(role)) return { tip: actsLater.includes(role) ? '等待行动' : untilDawn }
  if (role === 4) return { tip: untilDawn, prompt: isDead ? dead : '夜晚无技能弹窗' }
  return { tip: '行动中', ...(isDead ? { prompt: dead } : pick(role)) }
}

const laterInformation = ({ role, isDead, diedTonight }: NightRole): NightStep => {
  if (actsFirst.includes(role)) return { tip: untilDawn }
  const tip = actsLater.includes(role) ? '行动中' : untilDawn
  if (role === crowKeeper)
    return { tip, ...(diedTonight ? pick(role) : { prompt: '今夜无法发动技能' }) }
  if (isDead) return { tip, prompt: dead }
  if (laterQuestions[role]) return learn(role, laterQuestions[role])
  if (role === butler || role === diviner)
    return { ...pick(role), tip: `${roleOf(role)!.roleName}获取信息` }
  return { tip, prompt: '夜晚无法发动技能' }
}

const steps: Readonly<Record<number, (own: NightRole) => NightStep>> = {
  [Phase.firstPoison]: ({ role }) => ({ ...(role === 3 && pick(role)), tip: '正常夜晚' }),
  [Phase.firstInformation]: firstInformation,
  [Phase.firstMagicBook]: ({ role }) => ({
    tip: untilDawn,
    ...(role === spy && { prompt: '', question: magicBook }),
  }),
  [Phase.nightActions]: laterActions,
  [Phase.nightInformation]: laterInformation,
}

/** Nothing by day. Who has no role only gets the tips. */
export const nightStep = (phase: number, own: NightRole): NightStep | undefined => {
  const step = steps[phase]?.(own)
  return step && !roleOf(own.role) ? { tip: step.tip } : step
}
