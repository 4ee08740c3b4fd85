/*
 * Chooses the hints that a seated player gets, from role, camp and progress of the game. `tipsFor`
 * tests each hint's condition, drops those not yet due and returns the rest with the newest first.
 */
import { type GuideTip, TeamVotePhase as Phase, TeamVoteRole as Role } from '../../../src/records'
import type { Game } from './game'

const roleTips: Readonly<Record<number, string>> = {
  [Role.merlin]: '你知道坏人是谁。带好人走对的队伍，但别说得太准，坏人一直在找你。',
  [Role.percival]: '你看到的两个人里有一个是莫甘娜。听谁的发言在保护好人，替真梅林挡刀。',
  [Role.morgana]: '派西维尔分不清你和梅林。像梅林一样发言，他就会跟着你走。',
  [Role.assassin]: '从第一轮起就留意谁总能避开坏人，最后一刀要落在梅林身上。',
  [Role.oberon]: '队友不认识你，你也不认识他们。从票型里找出他们，再配合投票。',
  [Role.goodLancelot]: '盾牌上的标记是互换：变成坏人以后，你进队只能出坏票。',
  [Role.evilLancelot]: '盾牌上的标记是互换：变成好人以后，你进队只能出好票。',
}
/**
 * Used for roles without an entry in `roleTips`, such as the minion.
 */
const campTips = {
  good: '记住每个人的票：总是支持失败队伍的人，值得怀疑。',
  evil: '不必每次都投坏票。先取得信任，才能进关键的队伍。',
}

/**
 * The check for proposals keeps this true when a rejected team sends the same round back to an
 * earlier phase.
 */
const hasTalked = ({ round, phase, mission }: Game, since: number) =>
  round > since || (round === since && (phase >= Phase.speeches || mission.proposals.length > 0))

/** Returns tips for a player, the newest first. New tips appear when a discussion begins. */
export const tipsFor = (game: Game, seat: number | undefined): GuideTip[] => {
  // Spectators have no role, so they get no tips.
  if (seat === undefined) return []
  const camp = game.isEvil(seat) ? 'evil' : 'good'
  const tips = [
    hasTalked(game, 1) && (roleTips[game.roleOf(seat)] ?? campTips[camp]),
    hasTalked(game, 2) && '队伍被否决后队长会轮换，第五次提议再被否决，坏人直接获胜。',
    game.phase >= Phase.evilDiscussion &&
      (camp === 'evil'
        ? '回想一下：谁最早否决了有坏人的队伍？他很可能就是梅林。'
        : '坏人正在找梅林，这时一句话也可能暴露他。'),
  ]
  // Ids come from the position before filtering, so a tip keeps its id as others appear: the third
  // one is 3 even if the second is absent.
  return tips
    .flatMap((content, index) => (content ? [{ gmsg_id: index + 1, content }] : []))
    .reverse()
}
