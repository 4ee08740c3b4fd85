import { inject, type InjectionKey, provide } from 'vue'
import { toast } from '@/kit'
import { type EmptySeat, hostSeat, StoryRole, type TakenSeat } from '@/records'
import { useGame } from '@/store'
import type { StorytellerRole } from '@/store/modules/game/storytellerRoles'
import { playSelect } from '@/utils/tap'
import { roleOf, seatColours } from './roles'

/** The host's, where the server sends no record for it. */
export const freeSeat: EmptySeat = { isSelf: 0, isEmpty: 1, isHost: 0, userBase: {} }

export interface RoleTag {
  readonly name: string
  readonly colour: string
  /** The player's own guess. */
  readonly isNote?: boolean
}

/** What the seats of a storyteller game show, and what a tap on one chooses. */
export interface SeatRules {
  /** What the one on the extra seat is called; 说书人 when left out. */
  readonly hostTitle?: string
  readonly hostLabel: (user: TakenSeat) => string | undefined
  readonly isMarkedOwn: (user: TakenSeat) => boolean
  /** Why somebody is out of the game: a word for each reason. */
  readonly out: (user: TakenSeat) => readonly string[]
  readonly role: (user: TakenSeat) => RoleTag | undefined
  readonly glows: (user: TakenSeat, volume: number) => boolean
  /** The room waits for what this player says. */
  readonly hasTurn?: (user: TakenSeat) => boolean
  /** The picture on a seat that was chosen as a target. */
  readonly target?: (user: TakenSeat) => string | undefined
  /** Each tap counts, however soon: it may take back what the last one has chosen. */
  readonly takesQuickTaps?: boolean
  /** True when the tap has chosen the seat, or was refused; otherwise the user card opens. */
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

/** The role that the player suspects on a seat. */
export const notedRole = (user: TakenSeat) => {
  const role = roleOf(useGame().gameBPlayerTag[seatOf(user)]?.roleId)
  return role && tag(role, true)
}

const isDead = ({ userGame }: TakenSeat) => userGame?.isDie === 1
export const hasVote = ({ userGame }: TakenSeat) => userGame?.canVote !== 0

/** With a human storyteller. */
export const storytellerSeats: SeatRules = {
  hostLabel: ({ isHost }) => (isHost === 1 ? '神王说书人' : undefined),
  isMarkedOwn: ({ isSelf, isHost }) => isSelf === 1 && !isHost && !useGame().isStart,
  out(user) {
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
