import { oneOf, type Random } from '../chance'
import { agreesToTeam, type BotView, isKnownEvil } from '../teamVote/bots'
import type { Proposal } from '../teamVote/outcome'
import { line } from './lines'

/** Facts that a robot can mention besides those in its `BotView`. */
interface Memory {
  /** Player whom the robot checked as holder of the goddess, and whether that player is evil. */
  readonly found?: { readonly seat: number; readonly isEvil: boolean }
  readonly lastProposal?: Proposal
}

const reason = (view: BotView, agrees: boolean, { lastProposal }: Memory, random: Random) => {
  const others = view.team.filter((seat) => seat !== view.seat)
  const opponents = lastProposal?.opposed.filter((seat) => seat !== view.seat) ?? []
  if (opponents.length && random() < 0.25)
    return line('opposed', random, { x: oneOf(opponents, random), y: lastProposal!.captain })
  if (agrees) {
    const clean = others.filter((seat) => !view.failures.get(seat))
    return line('trusted', random, { x: oneOf(clean.length ? clean : others, random) })
  }
  const doubts = (seat: number) => view.failures.get(seat)! + (isKnownEvil(view, seat) ? 5 : 0)
  const [suspect] = [...others].sort((a, b) => doubts(b) - doubts(a))
  return line(view.failures.get(suspect) ? 'suspected' : 'disliked', random, { x: suspect })
}

/** Returns what a robot writes about the team: whether it agrees, and often a reason. */
export const speechOf = (view: BotView, memory: Memory, random: Random): string => {
  const { found } = memory
  const agrees = agreesToTeam(view, random)
  const stance = line(agrees ? 'support' : 'refusal', random)
  if (found && random() < 0.6) {
    // Good players tell the truth about the player whom they checked; evil players lie.
    const verdict = found.isEvil === view.isEvil ? 'cleared' : 'exposed'
    return `${line(verdict, random, { x: found.seat })}，${stance}`
  }
  return random() < 0.7 ? `${reason(view, agrees, memory, random)}，${stance}` : stance
}

const strangers = (view: BotView) =>
  [...view.seenRoles.keys()].filter((seat) => seat !== view.seat && !isKnownEvil(view, seat))

export const merlinGuess = (view: BotView, random: Random) =>
  line('merlin', random, { x: oneOf(strangers(view), random) })

/** Returns a robot's reply to a player who has mentioned the robot's seat number. */
export const answerOf = (view: BotView, random: Random) =>
  line('answer', random, { x: oneOf(strangers(view), random) })
