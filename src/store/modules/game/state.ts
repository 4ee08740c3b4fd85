import type { VoiceEngine } from '@/kit'
import type {
  ActivityRecord,
  ActivityReply,
  ChatMessage,
  GameMessage,
  GameOverRes,
  GuideTip,
  Id,
  RoleGrabOffer,
  RoomBackground,
  RoomPoolOffer,
  SeatList,
  SeatUser,
  StorytellerVoteRound,
  TakenSeat,
  TalkItem,
  TaskResults,
  Zroom,
} from '@/records'
import { roleSet } from './tables'
import type { HangingRoom, RoleStep, SeatPick, SoundEffectRequest } from './types'

export type KillModal = '' | 'fKill' | 'fKillError' | 'fKillQuestion' | 'fKillFail' | 'fKillNotice'

export interface SentMove {
  /** Name of the button that the player tapped, if the panel has several. */
  readonly choice?: string | number
  readonly phase: string
}

export const emptySeats: SeatList = { userNum: 1, user: [] }
export const noGuesses: readonly number[] = Array<number>(10).fill(0)

/**
 * Fields of the open room, which are reset when another room opens. Each has a setter, e.g.
 * `setGameStatus` for `gameStatus`.
 */
export const roomState = () => ({
  // room, game and membership
  newGameId: '' as Id,
  zType: null as number | null,
  zroom: {} as Partial<Zroom>,
  isPrivate: false,
  numberLimit: 10,
  roomPlayerNum: 0,
  lockSeats: [] as readonly number[],
  lockIndex: [] as readonly number[],
  roleSet,
  roomBgList: [] as readonly RoomBackground[],
  hotPoint: 0,
  bolSpectator: false,
  spectatorNum: 0,
  inGame: false,
  /** 1 = kicked out of the room, 2 = removed after being offline too long. */
  bolKickOut: 0 as 0 | 1 | 2,

  /** Last finished game of this room. */
  lastGameId: '' as Id,
  /** Game whose result is being loaded. */
  awaitedResult: '' as Id,

  // phase and tips
  /** Phase number; "" before the room's first status, 0 = no game yet. See also `phase`. */
  gameStatus: '' as number | '',
  /**
   * Game, phase and captain that were last announced, by tip and voice. In some rooms, the panels
   * change a moment later.
   */
  announcedPhase: '',
  /** Whether the next phase was announced, but the panels still show the old one. */
  isPhasePast: false,
  /** Data of the current phase. Its type depends on the room type. */
  statusData: null as unknown,
  round: 0,
  currentRound: 0,
  gameGRound: 0,
  voteCountDownTime: 0,
  currentGameTime: 'day' as 'day' | 'night',
  taskResult: null as TaskResults | null,
  roleShowText: '',
  selectRoleConf: null as RoleGrabOffer | null,
  bolFAttack: false,
  isBolForceTeamRound: false,
  roleChangeRule: [] as readonly number[],
  showTimeAddBtn: false,
  onceRoundAddTime: true,
  bolExtraTime: false,
  videoSeqId: '' as number | '',
  toSayTolvaneId: '' as Id,
  timerAnimal: 0,

  // seats and the player
  gameUserList: emptySeats,
  gameUserSList: emptySeats,
  gameSelf: null as SeatUser | null,
  showUserData: null as TakenSeat | null,
  currentGiftsUser: null as TakenSeat | null,
  hostUserObjet: {} as Partial<TakenSeat>,
  storyPlayer: null as TakenSeat | null,
  isStoryteller: false,
  isBanned: false,
  canVote: true,

  // team-vote play
  isCaptain: 0 as 0 | 1,
  isMember: 0 as 0 | 1,
  isChangeTeam: false,
  chooseTeamerLimit: 0,
  currentCaptain: -1,
  showLeaderSelAll: false,
  killModalType: '' as KillModal,
  currentSelKillUser: null as SeatPick | null,
  currentSwordUser: null as SeatPick | null,
  currentGodSelUser: null as SeatPick | null,
  isLockKill: false,
  /** Target of an assassination for which the player still has to agree to the price. */
  unpaidAssassination: null as SeatPick | null,
  tipList: [] as readonly GuideTip[],
  playerList: [] as readonly GuideTip[],
  tipObj: {} as Partial<GuideTip>,
  tipIsShow: false,

  // storyteller play
  showVoteModal: false,
  selVotePlayer: null as SeatUser | null,
  voteRecordList: [] as readonly StorytellerVoteRound[],
  isHistoryRequested: true,
  /** Whether players can nominate each other for a vote; "soon" = later in this phase. */
  nominations: 'closed' as 'closed' | 'soon' | 'open',
  roundPkData: [] as readonly number[],
  badPerson: null as boolean | null,
  /** Seat of the last speaker. */
  talkPlayer: null as number | null,
  /** Seat of the player who died last night. */
  roundNightDieSeqId: null as number | null,
  userDieRound: null as number | null,
  /** Seconds left in the phase at the last status. */
  phaseLeft: 0,
  /** Seconds that had passed in the phase when its first status arrived. */
  phaseAge: 0,

  // action of the player's role in a game without a human storyteller
  characterSkillShow: false,
  roleInfo: null as RoleStep | null,
  /** Whether taps on seats choose the targets of the action. */
  skillSelection: false,
  selectCharacter: [] as readonly number[],
  /** Whether the player hasn't used the role's action in this round. */
  btnSkillShow: true,
  magicTome: [] as readonly { readonly role_name: string }[],

  onceGameChat: true,
  currentTalkType: 1,
  currentReceiverId: '' as Id,
  gameChatPlayerList: [] as readonly TalkItem[],
  localChatData: {} as Readonly<Record<string, readonly ChatMessage[]>>,
  showChatInput: true,

  // card game
  curRoundLuckCard: null as string | null,
  lastProduceCount: 0,
  queryListMsg: {} as Partial<GameMessage>,

  // messages: ids of the last ones, and flags for the first reply
  lastMsgId: 0,
  lastGameMsgId: 0,
  lastProcessId: 0,
  lastProcessBId: 0,
  lastFKillId: 0,
  lastFailFKillId: 0,
  lastNoticeFKillId: 0,
  onceGameMsg: true,
  /** True until the first reply with messages after the room was opened or minimised. */
  onceMsg: true,
  processList: [] as readonly GameMessage[],
  processBList: [] as readonly GameMessage[],
  /** Ids of pushed messages after `lastMsgId`: the next poll must not show them again. */
  pushedMsgIds: [] as readonly number[],
  /** Whether pushed messages are ignored: until the first poll, they may be from the last game. */
  ignoresPushes: false,
  danmuTrack: 0,

  gameOverRes: null as GameOverRes | null,
})

/** Events in the open room. A new object triggers watchers even if it equals the last one. */
export const roomEvents = () => ({
  /** Game and server time (in s) of the last applied status; the next status may have the same. */
  newestStatus: { gId: 0 as Id, serverTime: 0 },
  /** The player's move to which the server hasn't replied yet. */
  sentMove: null as SentMove | null,
  /** Phase (`phaseKey`) of the last successful request for the votes. */
  votesReceivedIn: '',
  /** Sounds to play one after another. They replace those that are still playing. */
  gameCBgAudioArray: [] as readonly SoundEffectRequest[],
  /** Room that the server has found for a spectator; the next search may find the same room. */
  haveMatchRoomData: null as RoomPoolOffer | null,
})

/** Fields that keep their values when another room opens. */
export const lastingState = () => ({
  /** Background of the room. It may be set before the room page opens. */
  currentRoomBg: 1 as Id,
  /** Whether a leave request is pending: the lobby must not bring the player back to that room. */
  exiting: false,
  /** Game whose result arrived last. The same result may arrive as a reply and as a push. */
  resultGId: 0 as Id,

  // voice
  inEngineRoom: false,
  volumeObj: {} as Readonly<Record<string, number>>,

  // home-tab pop-ups
  sharePrizeH5Show: false,
  prizeMoneyShow: false,
  isSuccessful: false,
  stateMarkShow: false,
  activeList: {} as ActivityRecord,
  joinUserList: [] as NonNullable<ActivityReply['joinUserList']>,

  // minimised room
  hangingRoom: {} as Partial<HangingRoom>,
  hangRoomBool: false,
  myInitLevitatedSphere: null as { hide(): void } | null,
  loadBool: true,

  // screen
  inputHeight: 0,
  screenSmall: false,
})

/**
 * Room of a link that the app hasn't followed yet, and time stamp of the last link. A sign-out
 * keeps these fields while a link waits. Only `room/session/roomLink.ts` reads and writes them.
 */
export const pendingLinkState = () => ({
  appOpenZoomId: '' as Id,
  appOldOpenZoomId: '' as Id,
})

/** Fields whose setters have names of their own, e.g. `bindEngine` for `engine`. */
export const renamedState = () => ({
  engine: null as VoiceEngine | null,
  gId: '' as Id,
  isShareHouse: false,
  isGameTime: false,
  isVideo: false,
  isWaitLoop: true,
  isStart: false,
  audioTime: null as ReturnType<typeof setInterval> | null,
})
