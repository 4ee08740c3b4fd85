/*
 * Chooses the voice clips for the beginning of a phase and the delay before them. `narration`
 * looks up the phase in a table of functions that read the store when called, so the store must
 * already hold the new phase's data. A phase without an entry gives no clips.
 */
import {
  AutoStorytellerPhase as Phase,
  StoryRole as Role,
  type StorytellerStatusData,
} from '@/records'
import { useGame } from '@/store'
import { lastNomination, seatOrUndefined } from './phaseDisplay'

/** Returns the clip that says the number of a seat; [] if there is none. */
const seatClip = (index: number | undefined) => (index === undefined ? [] : [`${index + 1}`])

const data = () => (useGame().statusData ?? {}) as StorytellerStatusData
/**
 * Turns null into undefined, the only value that `seatClip` treats as no seat. Seat 0 is a valid
 * victim.
 */
const victim = () => useGame().roundNightDieSeqId ?? undefined
const own = () => useGame().gameSelf?.userGame
/**
 * Spectators get role 0, which has no clips, so they never hear a call meant for a role.
 */
const role = () => (useGame().bolSpectator ? 0 : (own()?.showRole ?? 0))

/**
 * Returns the clip that calls the player's role at night; [] for dead players and roles without a
 * clip.
 */
const roleCallClips = (clips: Readonly<Record<number, string>>) => {
  const clip = clips[role()]
  return clip && !own()?.isDie ? [clip] : []
}

const evilCallClips = () => (useGame().badPerson && !useGame().bolSpectator ? ['huairenhuren'] : [])

const clips: Readonly<Record<number, () => readonly string[]>> = {
  0: () => ['night', 'huairenhuren'],
  [Phase.roleBoard]: () => ['game_start'],
  // For example, an evil player with role 5 hears "Role-5-4000", "night" and "huairenhuren"; a
  // spectator hears only "night".
  [Phase.roleDeal]: () => [...(role() ? [`Role-${role()}-4000`] : []), 'night', ...evilCallClips()],
  [Phase.firstPoison]: () => roleCallClips({ [Role.poisoner]: 'toudu' }),
  [Phase.firstInformation]: () =>
    roleCallClips({
      [Role.demon]: 'evilFirst',
      [Role.butler]: 'guanjia',
      [Role.diviner]: 'angur',
    }),
  [Phase.firstMagicBook]: () => roleCallClips({ [Role.spy]: 'jiandie' }),
  // If seat 2 died, the clips end with "zuoye", "3", "siwang", since spoken numbers start at 1.
  [Phase.dawn]: () => [
    'day',
    'xiaoniao',
    ...(victim() === undefined ? ['pinganye'] : ['zuoye', ...seatClip(victim()), 'siwang']),
  ],
  [Phase.speeches]: () => [
    'qing',
    ...seatClip(useGame().talkPlayer ?? undefined),
    'kaishishunxufayan',
  ],
  [Phase.freeTalk]: () => ['ziyoufayn'],
  [Phase.lastTalk]: () => ['9100'],
  // If seat 0 nominates seat 4, this gives "1", "timing", "5".
  [Phase.nominatorSpeaks]() {
    const { by, seat: nominee } = lastNomination(data()) ?? {}
    return [...seatClip(by), 'timing', ...seatClip(nominee)]
  },
  [Phase.nomineeSpeaks]: () => [...seatClip(lastNomination(data())?.seat), 'zibian'],
  [Phase.vote]: () => ['startVote'],
  [Phase.execution]() {
    const executed = seatOrUndefined(data().roundExecutionSeqId)
    return executed === undefined ? ['pinganri'] : [...seatClip(executed), 'beichujue']
  },
  [Phase.nightActions]: () => [
    'night',
    ...roleCallClips({
      [Role.demon]: 'xiaoemosharen',
      [Role.poisoner]: 'toudu',
      [Role.monk]: 'senglv',
    }),
  ],
  [Phase.nightInformation]() {
    // `roleCallClips` is silent for dead players, but this role is called just in the round of its
    // own death, so it's checked separately.
    const isCalled = role() === Role.crowKeeper && own()?.userDieRound === useGame().round
    return isCalled
      ? ['shouyaren']
      : roleCallClips({ [Role.butler]: 'guanjia', [Role.diviner]: 'angur' })
  },
}

/** Returns the clips to play when a phase begins. */
export const narration = (phase: number) => clips[phase]?.() ?? []

/** Delay between the beginning of a phase and its narration, in ms. */
export const narrationDelay = (phase: number) => {
  if (phase === Phase.speeches) return 4000
  if (phase === Phase.nominatorSpeaks) return 1000
  // Waits only if someone died in the night; the comparison with undefined lets seat 0 count too.
  return phase === Phase.freeTalk && victim() !== undefined ? 5000 : 0
}
