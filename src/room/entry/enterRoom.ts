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
import { useGame } from '@/store'
import { reportNewcomer } from '@/account/newcomer'
import { ownProfile } from '@/account/profile'
import { tellNoAnswer } from '@/server/request'
import { kindOf, pageOf, type RoomAddress, type RoomKind, teamVote } from './roomKinds'
import { dropLink, endLink, freeLink } from './roomLink'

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

const canJoin = (room: Zroom, { ownPartyRoom }: Entrance) => {
  if (room.name !== '娱乐房') return Number(room.isFull) === 0 && Number(room.isStarted) === 0
  const self = ownProfile()?.userBase.tolvaneId
  return ownPartyRoom && ['0', `${self}`].includes(`${room.hostUserId}`)
}

interface Report {
  /** beginning of the event's name in a player's first seven days */
  readonly newcomer: string
  readonly later?: string
}

/** What differs between the places from which rooms are entered. */
interface Entrance {
  readonly joined?: Report
  readonly watched?: Report
  /** The own party room, or one without a host, is joined. */
  readonly ownPartyRoom: boolean
  /** A room of an unknown kind is opened as a team-vote room. */
  readonly anyKind?: true
  readonly partyByNumber: 'joinroom' | 'ostraveljoin'
  /** the text that a refused spectator is shown */
  readonly spectateRefusal: 'usermsg' | 'errmsg'
  /** Whoever was invited hears that the room has closed. */
  readonly isInvitation?: true
  /** From here on the lobby does not bring the player back into a running game by itself. */
  readonly stopsAutoReturn?: true
}

const entrances = {
  lobby: {
    joined: { newcomer: '新用户-加入-', later: '首页-加入-' },
    watched: { newcomer: '新用户-观战-', later: '首页-观战-' },
    ownPartyRoom: true,
    partyByNumber: 'joinroom',
    spectateRefusal: 'usermsg',
    stopsAutoReturn: true,
  },
  leisure: {
    watched: { newcomer: '新用户-加入-' },
    ownPartyRoom: true,
    anyKind: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'errmsg',
  },
  chat: {
    joined: { newcomer: '新用户-加入-', later: '私聊-加入-' },
    ownPartyRoom: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'usermsg',
  },
  /** An invitation in a private chat. */
  invitation: {
    ownPartyRoom: true,
    partyByNumber: 'ostraveljoin',
    spectateRefusal: 'usermsg',
    isInvitation: true,
  },
  activity: { ownPartyRoom: true, partyByNumber: 'ostraveljoin', spectateRefusal: 'usermsg' },
  notice: { ownPartyRoom: false, partyByNumber: 'ostraveljoin', spectateRefusal: 'usermsg' },
} satisfies Record<string, Entrance>

export type EntranceName = keyof typeof entrances

/** The entrance that counts once another room was left: only then are invitations reported. */
export const onwardFrom = (from: EntranceName): EntranceName =>
  from === 'invitation' ? 'chat' : from

const reportEntry = (events: Report | undefined, { mode }: RoomKind) => {
  if (!events || reportNewcomer(events.newcomer + mode, 'joinTime') || !events.later) return
  report(events.later + mode)
}

/** One room is entered at a time: two taps must not open two room pages. */
let entering = false

/**
 * The ways into a room from one place of the app. Each promise tells whether the server let the
 * player in, and settles when the room page is open. While another room is minimised,
 * `askToSwitch` is called with the room number instead; once the player has left the minimised room,
 * `searchRoom` with that number goes on. Nobody is let in once `isWanted` says no.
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
      // He may want to stay where he is, for now.
      freeLink()
      askToSwitch(room.zId)
      return false
    }
    if (entering) return false
    entering = true
    try {
      const reply = await $API.game.submitAction(action, room.zId)
      if (!isAccepted(reply)) {
        freeLink()
        const refusal = role === 'joined' ? 'usermsg' : entrance.spectateRefusal
        refused(reply.error[refusal] || '加入房间失败')
        return false
      }
      const { kind, gId, zId } = admitted(reply)
      removeRoomBubble()
      // A face-to-face room may have to join once more, before the first status tells this.
      game.setBolSpectator(role === 'watched')
      await navigateTo(withQuery(pageOf(kind.letter), { gId: gId || reply.gId || '', zId }))
      endLink(zId)
      // One to another room would lead him out of here again.
      dropLink()
      // The room doesn't wait for it.
      reportEntry(entrance[role], kind)
      return true
    } catch {
      freeLink()
      return tellNoAnswer()
    } finally {
      entering = false
    }
  }

  const joinRoom = async (room: RoomAddress, refused?: (why: string) => void) => {
    const kind = kindOf(room) ?? (entrance.anyKind && teamVote)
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

  /** Joins the room that the server made or found; the player is told `refusal` when there is none. */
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

  /** Whoever sits in the minimised room goes back to his seat: he may lose it when he asks to watch. */
  const spectateRoom = async (room: RoomAddress) => {
    let hasSeat = isSeatHeld(room.zId)
    const entered = hasSeat && (await joinRoom(room, () => (hasSeat = false)))
    return hasSeat ? entered : watchRoom(room)
  }

  /** Joins the room with this number, or watches it when there is no place in it. */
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
    if (!reply?.zroom) return tellNoAnswer()
    return canJoin(reply.zroom, entrance) ? joinRoom(reply.zroom) : spectateRoom(reply.zroom)
  }

  return { joinRoom, joinReply, spectateRoom, searchRoom }
}
