import { AutoStorytellerPhase as Phase } from '../../../src/records'
import { Role } from './roles'

interface NightAction {
  /** by what a player takes himself for */
  readonly role: number
  readonly phases: readonly number[]
  /** The role picks players; the others only ask. */
  readonly isChoice?: boolean
}

/** What roles ask for or do at night, by the name of the call. */
export const nightActions: Readonly<Record<string, NightAction>> = {
  ostraveldevilcampskil: { role: Role.demon, phases: [Phase.firstInformation] },
  ostravelwasherwomanskill: { role: Role.washerwoman, phases: [Phase.firstInformation] },
  ostravellibrarianskill: { role: Role.librarian, phases: [Phase.firstInformation] },
  ostravelinvestigatorskill: { role: Role.investigator, phases: [Phase.firstInformation] },
  ostravelcookskill: { role: Role.cook, phases: [Phase.firstInformation] },
  ostravelsympathizersskill: {
    role: Role.empath,
    phases: [Phase.firstInformation, Phase.nightInformation],
  },
  ostravelmournerskill: { role: Role.mourner, phases: [Phase.nightInformation] },
  ostravelmagicbook: { role: Role.spy, phases: [Phase.firstMagicBook, Phase.nightInformation] },
  ostravelpoisoning: {
    role: Role.poisoner,
    phases: [Phase.firstPoison, Phase.nightActions],
    isChoice: true,
  },
  ostravelclergyselect: { role: Role.monk, phases: [Phase.nightActions], isChoice: true },
  ostraveldevilkill: { role: Role.demon, phases: [Phase.nightActions], isChoice: true },
  ostravelbutlerselect: {
    role: Role.butler,
    phases: [Phase.firstInformation, Phase.nightInformation],
    isChoice: true,
  },
  ostraveldivinerselect: {
    role: Role.diviner,
    phases: [Phase.firstInformation, Phase.nightInformation],
    isChoice: true,
  },
  ostravelcrowkeeperselect: {
    role: Role.crowKeeper,
    phases: [Phase.nightInformation],
    isChoice: true,
  },
}

/** What a role has to do in a phase. */
export const actionOf = (role: number, phase: number) =>
  Object.keys(nightActions).find(
    (name) => nightActions[name].role === role && nightActions[name].phases.includes(phase),
  )
