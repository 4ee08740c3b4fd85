/*
 * Sends the calls for the lobby, for rooms and for the moves of a game, and chooses how patiently
 * each is sent. `requestMove` gives up after 2.5 seconds, so a player can repeat a move within the
 * same phase, while `requestChange` and `requestRoomAction` allow 10 seconds. `submitAction` picks
 * between the two kinds by its `actionType`. `gameC` and `gameD` reuse it, so a change to it
 * affects their rooms too.
 */
import type { Id } from '@/records'
import { requestChange, requestMove, type Params, request, quickRetry } from '@/server/request'
import { requestRoomAction } from '@/server/roomActions'
import { type Fields, type Own, own, signed, sourced } from './call'

/** Actions of players and spectators in a room, and of players who want to enter one. */
export type RoomAction =
  | 'join'
  | 'joinroom'
  | 'ostraveljoin'
  | 'spectate'
  | 'leave'
  | 'spectateout'
  | 'ready'
  | 'start'
  | 'ostravelstart'
  | 'kickout'
  | 'changehost'
  | 'spectatesit'
  | 'spectatetree'
  | 'vover'
  | 'ostravelvover'
  | 'ostravelvote'
  | 'fattack'
  | 'fattackvote'

/**
 * An action missing from this list goes through `requestRoomAction`: `vover` times out after 2.5
 * seconds, but `join` after 10. The declared type lets `includes` accept every `RoomAction`, not
 * just these five.
 */
const moves: readonly RoomAction[] = [
  'vover',
  'ostravelvover',
  'ostravelvote',
  'fattack',
  'fattackvote',
]

/** Moves get a short timeout, so that the player can try again before the phase ends. */
const requestAction = (action: RoomAction, data: Params, zId?: Id) =>
  moves.includes(action) ? requestMove('g/submitaction', data) : requestRoomAction(data, zId)

/** Ways to find or create a room in the lobby. */
export type LobbyAction =
  '' | 'search' | 'fast' | 'fastOstravel' | 'fastMorvanti' | 'create' | 'createostravel'

export const game = {
  /** Pass the room's number as the second argument if `p` has no `zId`. */
  submitAction: (
    p: Own<
      never,
      'gId' | 'zId' | 'seqId' | 'yUId' | 'ySeqId' | 'vote' | 'lastMId' | 'source' | 'requestId'
    > & { actionType: RoomAction },
    zId?: Id,
  ) => requestAction(p.actionType, own(signed(p)), zId),
  // Every action except `search` counts as a change, because it may create a room or enter one.
  roomAction(
    p: Own<never, 'zId' | 'fastType' | 'source' | 'gameType'> & { actionType: LobbyAction },
  ) {
    // A search changes nothing on the server, so it needs no `requestId`.
    const ask = p.actionType === 'search' ? request : requestChange
    // Both senders take the same arguments. `GET` is spelled out only to reach the fourth one,
    // `quickRetry`.
    return ask('z/zroomaction', own(signed(p)), 'GET', quickRetry)
  },
  checkStartGame: (p: Own<'deviceId'>) =>
    request('sync/status', own(sourced(signed(p))), 'GET', quickRetry),
  getGiftList: (p: Own<'page' | 'pageNum'>) => request('sys/giftlist', own(signed(p))),
  userGiftBag: (p: Own = {}) => request('u/usergiftbag', own(signed(p))),
  // Adds only `sig`: there is no `own` here, and the type has no `uId`.
  sendGift: (p: Fields<'giftArr', 'requestId'>) => requestChange('g/sgift', signed(p), 'POST'),
  sendDanMu: (p: Own<'gId' | 'content' | 'localMId', 'requestId'>) =>
    requestChange('g/sdan', own(signed(p))),
  sendProcess: (p: Own<'gId' | 'content' | 'localMId', 'requestId'>) =>
    requestChange('g/ostravelspublic', own(signed(p))),
  interest: (p: Own<'yUId', 'gId' | 'option'> & { actionType: 'add' | 'report' }) =>
    requestChange('fl/flaction', own(signed(p))),
  // Uses the same path as `interest`, so `actionType` tells the server what to do. No `sig` is
  // added here.
  flaction: (p: Own<'yUId'> & { actionType: 'add' | 'del' }) =>
    requestChange('fl/flaction', own(p)),
  activityList: () => request('sys/activity', sourced(signed())),
  checkFriendTolvane: (p: Own<'firendStatus' | 'page'>) =>
    request('z/Roomlist', own(signed(p)), 'GET', quickRetry),
  // Room settings are addressed by `zId`, the room's number, whereas moves take `gId`. Both have
  // the type `Id`, so the compiler doesn't notice when the values are swapped.
  changeRoomType: (p: Own<'zId' | 'type'>) => requestChange('z/changeroomtype', own(signed(p))),
  changeRoomRole: (p: Own<'zId' | 'roleConfig'>) =>
    requestChange('z/changeroomrole', own(signed(p))),
  setRoomBg: (p: Own<'zId' | 'goods_index'>) =>
    requestChange('z/changeroombackground', own(signed(p))),
  gameBSpell: (p: Own<'zId' | 'type'>) => requestChange('g/parcel', own(signed(p))),
  bulletin: (p: Own<'zId' | 'bulletin'>) => requestChange('z/bulletin', own(signed(p))),
  showBulletin: (p: Own<'zId'>) => request('z/Showbulletin', own(signed(p))),
  // Wraps the id in an object of its own, so the caller never sees the added fields: 7 becomes
  // `gId: 7` plus `sig` and `uId`.
  getSpectateList: (gId: string | number) => request('g/spectatorlist', own(signed({ gId }))),
  Ostravelchangehost: (p: Own<'gId' | 'yUId'>) =>
    requestChange('g/Ostravelchangehost', own(signed(p))),
  selectRole: (p: Own<'roleId' | 'gId', 'requestId'>) =>
    requestChange('g/selectrole', own(signed(p))),
  // Submitting a team and voting on it belong to a phase of the game, hence the short timeout of
  // `requestMove`.
  tSubmit: (
    p: Own<'gId', 'seqIds' | 'vote'> & {
      actionType: 'tmsubmit' | 'tmconfirm' | 'tmvote' | 'tkvote'
    },
  ) => requestMove('g/tsubmit', own(signed(p))),
  seqaction: (
    p: Own<'gId', 'seqId'> & {
      actionType: 'swordsubmit' | 'swordconfirm' | 'swordcut' | 'swordcancel'
    },
  ) => requestMove('g/Seqaction', own(p)),
  preAttack: (p: Own<'gId' | 'seqId'>) => requestMove('g/Preattack', own(signed(p))),
  // This move may cost diamonds, so unlike `preAttack` and `godCheck` it goes through
  // `requestChange`, with a timeout of 10 seconds instead of 2.5.
  attack: (p: Own<'gId' | 'seqId', 'requestId'>) => requestChange('g/attack', own(signed(p))),
  godCheck: (p: Own<'gId' | 'seqId'>) => requestMove('g/check', own(signed(p))),
  useAddTime: (p: Own<'gId', 'requestId'>) => requestChange('g/vaddtime', own(signed(p))),
  // Without an argument the object holds `uId: undefined`, which `own` replaces with the stored
  // key. A given `uId` is kept.
  getTurntable: (uId?: string) => request('g/turntable', own(signed({ uId }))),
  lottery: (p: Own<'raffle_nums', 'requestId'>) => requestChange('g/raffle', own(signed(p))),
  changeNeedTutorial: (uId?: string) => request('g/completeteach', own(signed({ uId }))),
  reportMedal: (id: number) => request('u/Clearmedalnotice', own(signed({ id }))),
  getDownloadData: () => request('sys/resources', signed()),
  ostravelRoleRandom: (p: Own<'zId' | 'nums'>) => request('g/ostravelrolerandom', own(signed(p))),
  changeOstravelRoomRole: (p: Own<'zId' | 'roleConfig' | 'drunkardShowRoleId'>) =>
    requestChange('z/changeostravelroomrole', own(signed(p))),
  // This command and the ones below that set a state use `requestChange`, so the short timeout of
  // moves doesn't apply to them.
  ostravelLaunchVote: (p: Own<'gId' | 'ySeqId'>) =>
    requestChange('g/Ostravellaunchvote', own(signed(p))),
  ostravelDNSwitch: (p: Own<'gId'>) => requestChange('g/Ostraveldnswitch', own(signed(p))),
  ostravelSetDie: (p: Own<'gId' | 'ySeqId' | 'type'>) =>
    requestChange('g/Ostravelsetdie', own(signed(p))),
  ostravelSetStopVote: (p: Own<'gId' | 'ySeqId' | 'type'>) =>
    requestChange('g/Ostravelsetstopvote', own(signed(p))),
  ostravelSetSpeak: (p: Own<'gId' | 'ySeqId' | 'type'>) =>
    requestChange('g/Ostravelsetspeak', own(signed(p))),
  ostravelOver: (p: Own<'gId' | 'type'>) => requestChange('g/Ostravelover', own(signed(p))),
  ostravelGetSpyContent: (p: Own<'gId'>) => request('g/Ostravelgetspycontent', own(signed(p))),
}
