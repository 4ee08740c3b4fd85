import { AutoStorytellerPhase as Phase, StoryRole as Role } from '@/records'
import { roleOf } from '@/room/storyteller/roles'
import { skills } from './skills'

export interface NightRole {
  /** Role that the player was told. Drunkards are told a wrong role, and get that role's steps. */
  readonly role: number
  readonly isDead: boolean
  readonly diedTonight: boolean
}

/** Step of the player's role in a phase of the night. */
export interface NightStep {
  readonly tip?: string
  /** Text in the skill panel; undefined = the panel stays closed. */
  readonly prompt?: string
  /** `actionType` of the request whose reply replaces the prompt. */
  readonly resultRequest?: string
  readonly picksPlayers?: boolean
}

const magicBook = 'ostravelmagicbook'

const firstQuestions: Readonly<Record<number, string>> = {
  [Role.demon]: 'ostraveldevilcampskil',
  [Role.washerwoman]: 'ostravelwasherwomanskill',
  [Role.librarian]: 'ostravellibrarianskill',
  [Role.investigator]: 'ostravelinvestigatorskill',
  [Role.cook]: 'ostravelcookskill',
  [Role.empath]: 'ostravelsympathizersskill',
}
const laterQuestions: Readonly<Record<number, string>> = {
  [Role.spy]: magicBook,
  [Role.empath]: 'ostravelsympathizersskill',
  [Role.mourner]: 'ostravelmournerskill',
}

const actsFirst: readonly number[] = [Role.demon, Role.poisoner, Role.heiress, Role.monk]
const actsLater: readonly number[] = [
  Role.spy,
  Role.butler,
  Role.empath,
  Role.diviner,
  Role.mourner,
  Role.crowKeeper,
]

const dead = '玩家死亡无法发动技能'
const untilDawn = '等待天亮'

const pick = (role: number): NightStep => ({ prompt: skills[role].prompt, picksPlayers: true })
const learn = (role: number, resultRequest: string): NightStep => ({
  tip: `${roleOf(role)!.roleName}获取信息`,
  prompt: '',
  resultRequest,
})

const firstInformation = ({ role }: NightRole): NightStep => {
  if (firstQuestions[role]) return learn(role, firstQuestions[role])
  if (role === Role.butler) return { ...pick(role), tip: '管家发动技能' }
  if (role === Role.diviner) return { ...pick(role), tip: '占卜师发动技能' }
  // The poisoner has acted before this phase, and the spy acts after it: neither gets a panel now.
  return {
    tip: untilDawn,
    prompt: role === Role.poisoner || role === Role.spy ? undefined : '首夜无法发动技能',
  }
}

const laterActions = ({ role, isDead }: NightRole): NightStep => {
  if (!actsFirst.includes(role)) return { tip: actsLater.includes(role) ? '等待行动' : untilDawn }
  if (role === Role.heiress) return { tip: untilDawn, prompt: isDead ? dead : '夜晚无技能弹窗' }
  return { tip: '行动中', ...(isDead ? { prompt: dead } : pick(role)) }
}

const laterInformation = ({ role, isDead, diedTonight }: NightRole): NightStep => {
  if (actsFirst.includes(role)) return { tip: untilDawn }
  const tip = actsLater.includes(role) ? '行动中' : untilDawn
  if (role === Role.crowKeeper)
    return { tip, ...(diedTonight ? pick(role) : { prompt: '今夜无法发动技能' }) }
  if (isDead) return { tip, prompt: dead }
  if (laterQuestions[role]) return learn(role, laterQuestions[role])
  if (role === Role.butler || role === Role.diviner)
    return { ...pick(role), tip: `${roleOf(role)!.roleName}获取信息` }
  return { tip, prompt: '夜晚无法发动技能' }
}

const steps: Readonly<Record<number, (own: NightRole) => NightStep>> = {
  [Phase.firstPoison]: ({ role }) => ({
    ...(role === Role.poisoner && pick(role)),
    tip: '正常夜晚',
  }),
  [Phase.firstInformation]: firstInformation,
  [Phase.firstMagicBook]: ({ role }) => ({
    tip: untilDawn,
    ...(role === Role.spy && { prompt: '', resultRequest: magicBook }),
  }),
  [Phase.nightActions]: laterActions,
  [Phase.nightInformation]: laterInformation,
}

/** Returns the role's step in a phase; undefined if there is none. Spectators only get a tip. */
export const nightStep = (phase: number, own: NightRole): NightStep | undefined => {
  const step = steps[phase]?.(own)
  return step && !roleOf(own.role) ? { tip: step.tip } : step
}
