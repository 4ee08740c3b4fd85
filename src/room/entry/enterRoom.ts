import { $API, report, type RoomAction } from '@/api'
import { navigateTo, toast, withQuery } from '@/kit'
import {
  type ApiReply,
  type Id,
  isAccepted,
  type RoomActionReply,
  type RoomReply,
  type Zroom,
} from '@/records'
import { checkLevitatedSphere, isSeatHeld, removeRoomBubble } from '@/room/session/minimisedRoom'
import { allowSameLink, dropLink, endLink } from '@/room/session/roomLink'
import { useGame } from '@/store'
import { reportNewcomer } from '@/account/newcomer'
import { ownProfile } from '@/account/profile'
import { toastNoReply } from '@/server/request'
import { kindOf, pageOf, type RoomAddress, type RoomKind, teamVote } from './roomKinds'

const joinAction = (
  { gId, zId }: RoomAddress,
  { letter }: RoomKind,
  entrance: Entrance,
): { actionType: RoomAction; gId?: Id; zId?: Id } => {
  const ofStoryteller = letter === 'B' || letter === 'E'
  if (gId) return { actionType: ofStoryteller ? 'ostraveljoin' : 'join', gId }
  if (letter === 'E') return { actionType: entrance.partyByNumber, zId }
  return { actionType: ofStoryteller ? 'ostraveljoin' : 'joinroom', zId }
}

const canJoin = (room: Zroom, { joinsOwnParty }: Entrance) => {
  if (room.name !== '娱乐房') return Number(room.isFull) === 0 && Number(room.isStarted) === 0
  const self = ownProfile()?.userBase.tolvaneId
  return joinsOwnParty && ['0', `${self}`].includes(`${room.hostUserId}`)
}

interface Report {
  /** Usage event for players in their first seven days in the app. The game's name is added. */
  readonly newcomer: string
  readonly later?: string
}

/** Settings of a place in the app from which players enter rooms. */
interface Entrance {
  readonly joined?: Report
  readonly watched?: Report
  /**
   * Whether players join a party that is their own or has no host, and watch all other parties.
   * Otherwise, they watch every party.
   */
  readonly joinsOwnParty: boolean
  /** Whether rooms of an unknown type open as team-vote rooms; otherwise they can't be joined. */
  readonly opensUnknownTypes?: true
  readonly partyByNumber: 'joinroom' | 'ostraveljoin'
  /** Field of the server's reply whose text the player sees if a request to watch is refused. */
  readonly spectateRefusal: 'usermsg' | 'errmsg'
  /** Whether the player was invited: the toast for a missing room then says e.g. that it closed. */
  readonly isInvitation?: true
  /**
   * Whether, after joining a room from this place, the home tab shows the room's bubble instead of
   * opening the room again. Rooms that can't be minimised are opened again in any case.
   */
  readonly stopsAutoReturn?: true
}

const entrances = {
  lobby: {
    joined: { newcomer: '新用户-加入-', later: '首页-加入-' },
    watched: { newcomer: '新用户-观战-', later: '首页-观战-' },
    joinsOwnParty: true,
    partyByNumber: 'joinroom',
    spectateRefusal: 'usermsg',
    stopsAutoReturn: true,
  },
  leisure: {
    watched: { newcomer: '新用户-加入-' },
    joinsOwnParty: true,
    opensUnknownTypes: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'errmsg',
  },
  chat: {
    joined: { newcomer: '新用户-加入-', later: '私聊-加入-' },
    joinsOwnParty: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'usermsg',
  },
  /** An invitation in a private chat. */
  invitation: {
    joinsOwnParty: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'usermsg',
    isInvitation: true,
  },
  activity: { joinsOwnParty: true, partyByNumber: 'ostraveljoin', spectateRefusal: 'usermsg' },
  notice: { joinsOwnParty: false, partyByNumber: 'ostraveljoin', spectateRefusal: 'usermsg' },
} satisfies Record<string, Entrance>

export type EntranceName = keyof typeof entrances

/**
 * Returns the entrance for entering a new room after leaving another one: `from`, except that
 * `invitation` becomes `chat`, which also reports a usage event.
 */
export const entranceAfterLeaving = (from: EntranceName): EntranceName =>
  from === 'invitation' ? 'chat' : from

const reportEntry = (events: Report | undefined, { mode }: RoomKind) => {
  if (!events || reportNewcomer(events.newcomer + mode, 'joinTime') || !events.later) return
  report(events.later + mode)
}

/** Whether a request to enter a room is pending: two taps must not open two room pages. */
let entering = false

/**
 * Returns the functions that enter a room from the given place in the app. Each resolves with
 * whether the server has let the player in; normally, a room page is open by then.
 * If another room is minimised, `askToSwitch` gets the new room's number instead: call `searchRoom`
 * with that number after the player has left the minimised room. If `isWanted` returns false, no
 * room is entered.
 */
export const enterRoom = (
  from: EntranceName,
  askToSwitch: (zId: Id) => void,
  isWanted = () => true,
) => {
  const entrance: Entrance = entrances[from]
  const game = useGame()

  const enter = async (
    room: RoomAddress,
    action: Parameters<typeof $API.game.submitAction>[0],
    role: 'joined' | 'watched',
    admitted: (reply: RoomActionReply) => { kind: RoomKind; gId?: Id; zId: Id },
    refused: (why: string) => void = toast,
  ) => {
    if (!isWanted()) return false
    if (!checkLevitatedSphere(room)) {
      // Let the link work a second time: the player may not want to switch rooms yet.
      allowSameLink()
      askToSwitch(room.zId)
      return false
    }
    if (entering) return false
    entering = true
    try {
      const reply = await $API.game.submitAction(action, room.zId)
      if (!isAccepted(reply)) {
        allowSameLink()
        const refusal = role === 'joined' ? 'usermsg' : entrance.spectateRefusal
        refused(reply.error[refusal] || '加入房间失败')
        return false
      }
      const { kind, gId, zId } = admitted(reply)
      removeRoomBubble()
      // Set this before the page opens: while the page of a face-to-face room loads, it may ask the
      // server once more to let the player join or watch, depending on this value.
      game.setBolSpectator(role === 'watched')
      await navigateTo(withQuery(pageOf(kind.letter), { gId: gId || reply.gId || '', zId }))
      endLink(zId)
      // Drop a tapped link to another room: it would take the player out of this room later.
      dropLink()
      // Report only now that the page is open, so that the report doesn't delay it.
      reportEntry(entrance[role], kind)
      return true
    } catch {
      allowSameLink()
      return toastNoReply()
    } finally {
      entering = false
    }
  }

  const joinRoom = async (room: RoomAddress, refused?: (why: string) => void) => {
    const kind = kindOf(room) ?? (entrance.opensUnknownTypes && teamVote)
    if (!kind) {
      toast('暂无房间类型')
      return false
    }
    const admitted = ({ zroom }: RoomActionReply) => {
      if (!kind.letter) game.setCurrentRoomBg(zroom?.backGroundIndex || 1)
      if (entrance.stopsAutoReturn) game.setLoadBool(false)
      return { kind, gId: room.gId, zId: room.zId }
    }
    return enter(room, joinAction(room, kind, entrance), 'joined', admitted, refused)
  }

  /** Joins the room that the server created or found; if there is none, shows `refusal`. */
  const joinReply = async ({ error, zroom }: ApiReply<RoomReply>, refusal: string) => {
    if (isAccepted({ error }) && zroom) return joinRoom(zroom)
    toast(refusal)
    return false
  }

  const watchRoom = (room: RoomAddress) =>
    enter(room, { actionType: 'spectate', gId: room.gId }, 'watched', ({ zroom }) => {
      const kind = kindOf({ ...room, ...zroom }) ?? teamVote
      return { kind, gId: zroom?.gId || room.gId, zId: zroom?.zId || room.zId }
    })

  /**
   * Watches the room. But a player who has minimised the room and has a seat in it returns to that
   * seat: a request to watch could cost the player the seat. If the server refuses the return, the
   * player watches.
   */
  const spectateRoom = async (room: RoomAddress) => {
    let hasSeat = isSeatHeld(room.zId)
    const entered = hasSeat && (await joinRoom(room, () => (hasSeat = false)))
    return hasSeat ? entered : watchRoom(room)
  }

  /** Looks up the room with this number. Joins it, or watches it if players can't join now. */
  const searchRoom = async (zId: Id) => {
    if (!/^\d+$/.test(`${zId}`)) {
      toast('房间不存在')
      return false
    }
    const reply = await $API.game.roomAction({ zId, actionType: 'search' }).catch(() => null)
    if (reply) endLink(zId)
    if (reply && !isAccepted(reply)) {
      const { errmsg, usermsg } = reply.error
      toast(entrance.isInvitation ? errmsg || '该房间已关闭' : usermsg || '房间不存在')
      return false
    }
    if (!reply?.zroom) return toastNoReply()
    return canJoin(reply.zroom, entrance) ? joinRoom(reply.zroom) : spectateRoom(reply.zroom)
  }

  return { joinRoom, joinReply, spectateRoom, searchRoom }
}
