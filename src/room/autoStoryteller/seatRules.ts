/*
 * Decides what each seat shows and what a tap on it does, reading the game store on every call
 * instead of keeping state. While a skill is being chosen, `canTarget` decides which seats can
 * glow and be tapped; otherwise, while `showVoteModal` is set, `canNominate` does. `tap` puts the
 * choice in the store, and `target` reads it back to draw the icon.
 */
import type { TakenSeat } from '@/records'
import { hasVote, notedRole, roleTag, seatOf, type SeatRules } from '@/room/storyteller/seatRules'
import { isEvilRole } from '@/room/storyteller/roles'
import { useGame } from '@/store'
import { playSelect } from '@/utils/tap'
import { canTarget, currentSkill, pickTarget, readyIcon } from './skills'
import { isSpeaker } from './speeches'

/**
 * Whether the seat shows that the player is dead. Players who die at night look alive until dawn,
 * unless they are offline.
 */
const isDeathShown = ({ userGame }: TakenSeat) => {
  // A player with `userDieRound` 3 looks alive during the night of round 3 and dead from round 4
  // on.
  const { currentGameTime, round } = useGame()
  if (!userGame?.isDie) return false
  return currentGameTime === 'day' || userGame?.isOffline === 1 || userGame?.userDieRound !== round
}

/**
 * Only an explicit `canVote` of 0 counts as having no vote, so a missing value doesn't prevent a
 * nomination.
 */
const canNominate = (user: TakenSeat) => {
  const { isDie, canVote, isNominated } = user.userGame ?? {}
  return !user.isSelf && !isDie && canVote !== 0 && !isNominated
}

/** Seat rules of games without a human storyteller: taps may choose a target or a nominee. */
export const autoSeats: SeatRules = {
  hostLabel: ({ isHost }) => (isHost === 1 && !useGame().isStart ? '房主' : undefined),
  isMarkedOwn: ({ isSelf, isHost }) => isSelf === 1 && (useGame().isStart || !isHost),
  absenceWords(user) {
    const isDead = isDeathShown(user)
    if (!isDead && !user.userGame?.isOffline) return []
    return [...(hasVote(user) ? [] : ['无票']), isDead ? '死亡' : '离线']
  },
  role(user) {
    const { showRole } = user.userGame ?? {}
    const isMate = isEvilRole(showRole) && isEvilRole(useGame().gameSelf?.userGame?.showRole)
    return (isMate || user.isSelf === 1 ? roleTag(showRole) : undefined) ?? notedRole(user)
  },
  glows(user, volume) {
    const game = useGame()
    if (!game.btnSkillShow || !game.gameSelf?.userGame) return false
    if (game.skillSelection) return canTarget(user)
    if (game.showVoteModal) return canNominate(user)
    return volume > 0 && (game.currentGameTime === 'day' || !!game.badPerson)
  },
  hasTurn: (user) => isSpeaker(seatOf(user)),
  target(user) {
    const game = useGame()
    if (game.showVoteModal)
      return game.selVotePlayer && seatOf(game.selVotePlayer as TakenSeat) === seatOf(user)
        ? readyIcon
        : undefined
    const isChosen = game.characterSkillShow && game.selectCharacter.includes(seatOf(user))
    return isChosen ? currentSkill()?.icon : undefined
  },
  takesQuickTaps: true,
  tap(user) {
    const game = useGame()
    if (canTarget(user)) {
      pickTarget(user)
      return true
    }
    // While a skill is being chosen, a tap on a seat that can't be a target must not turn into a
    // nomination.
    if (game.skillSelection || !game.showVoteModal || !canNominate(user)) return false
    game.setSelVotePlayer(user)
    playSelect()
    return true
  },
}
