import { inject, type InjectionKey, provide } from 'vue'
import { toast } from '@/kit'
import { type EmptySeat, hostSeat, StoryRole, type TakenSeat } from '@/records'
import { useGame } from '@/store'
import type { StorytellerRole } from '@/store/modules/game/storytellerRoles'
import { playSelect } from '@/utils/tap'
import { roleOf, seatColours } from './roles'

/** Free seat of the storyteller or host: shown if the server doesn't send that seat. */
export const freeSeat: EmptySeat = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} }

export interface RoleTag {
  readonly name: string
  readonly colour: string
  /** Whether the role is only the player's own guess. */
  readonly isNote?: boolean
}

/** Rules for seats in storyteller games and parties: what they show, and what taps on them do. */
export interface SeatRules {
  /** Name of the storyteller's seat; by default 说书人. */
  readonly hostTitle?: string
  readonly hostLabel: (user: TakenSeat) => string | undefined
  readonly isMarkedOwn: (user: TakenSeat) => boolean
  /** Returns the words on the portrait of a dead or offline player, for example 死亡. */
  readonly absenceWords: (user: TakenSeat) => readonly string[]
  readonly role: (user: TakenSeat) => RoleTag | undefined
  readonly glows: (user: TakenSeat, volume: number) => boolean
  /** Whether it is the player's turn to speak. */
  readonly hasTurn?: (user: TakenSeat) => boolean
  /** Returns the path of the picture on a seat that was chosen as a target or nominee. */
  readonly target?: (user: TakenSeat) => string | undefined
  /** Whether two quick taps on a seat both count, so that the second one can undo the first. */
  readonly takesQuickTaps?: boolean
  /** Called on a tap. Returns whether the tap is dealt with; otherwise, the user card opens. */
  readonly tap: (user: TakenSeat) => boolean
}

export const seatOf = ({ userGame }: TakenSeat) => userGame?.seqId ?? -1

const tag = ({ roleName, roleType }: StorytellerRole, isNote = false): RoleTag => ({
  name: roleName,
  colour: seatColours[roleType],
  isNote,
})

export const roleTag = (id: number | undefined) => {
  const role = roleOf(id)
  return role && tag(role)
}

/** Returns the role that the player has noted for a seat; undefined if there is none. */
export const notedRole = (user: TakenSeat) => {
  const role = roleOf(useGame().gameBPlayerTag[seatOf(user)]?.roleId)
  return role && tag(role, true)
}

const isDead = ({ userGame }: TakenSeat) => userGame?.isDie === 1
export const hasVote = ({ userGame }: TakenSeat) => userGame?.canVote !== 0

/** Seat rules of games with a human storyteller. */
export const storytellerSeats: SeatRules = {
  hostLabel: ({ isHost }) => (isHost === 1 ? '神王说书人' : undefined),
  isMarkedOwn: ({ isSelf, isHost }) => isSelf === 1 && !isHost && !useGame().isStart,
  absenceWords(user) {
    if (seatOf(user) === hostSeat) return []
    return [
      ...(isDead(user) ? [hasVote(user) ? '死亡' : '无票'] : []),
      ...(user.userGame?.isOffline === 1 ? ['离线'] : []),
    ]
  },
  role(user) {
    const { showRole, selfRole } = user.userGame ?? {}
    const shown = roleTag(showRole)
    if (!shown) return notedRole(user)
    const isDrunk = selfRole === StoryRole.drunk && useGame().isStoryteller
    return isDrunk ? { ...roleTag(StoryRole.drunk), name: `酒/${shown.name}` } : shown
  },
  glows(user, volume) {
    if (!useGame().showVoteModal) return volume > 0
    return seatOf(user) !== hostSeat && !isDead(user) && hasVote(user)
  },
  tap(user) {
    const game = useGame()
    if (!game.showVoteModal) return false
    if (seatOf(user) === hostSeat) return true
    if (isDead(user)) toast('该玩家已死亡')
    else if (!hasVote(user)) toast('该玩家已无票')
    else {
      game.setSelVotePlayer(user)
      playSelect()
    }
    return true
  },
}

const key: InjectionKey<SeatRules> = Symbol('seat rules')

export const provideSeatRules = (rules: SeatRules) => provide(key, rules)
export const useSeatRules = () => inject(key, storytellerSeats)
