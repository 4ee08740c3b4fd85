import { AutoStorytellerPhase as Phase } from '../../../src/records'
import { Role } from './roles'

interface NightAction {
  /** Role that can do the action. For the drunk, the role that the player was told counts. */
  readonly role: number
  readonly phases: readonly number[]
  /** Whether the player chooses players. All other actions only request information. */
  readonly isChoice?: boolean
}

/** Night actions, by the `actionType` of the request. */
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

/** Returns the name of the night action that a role has in a phase; undefined if it has none. */
export const actionOf = (role: number, phase: number) =>
  Object.keys(nightActions).find(
    (name) => nightActions[name].role === role && nightActions[name].phases.includes(phase),
  )
