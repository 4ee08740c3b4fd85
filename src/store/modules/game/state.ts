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
  /** Which of the choices on the screen was tapped. */
  readonly choice?: string | number
  readonly phase: string
}

export const emptySeats: SeatList = { userNum: 1, user: [] }
export const noGuesses: readonly number[] = Array<number>(10).fill(0)

/**
 * Fields of the open room: they start anew with every room that opens. Each has a plain setter:
 * `gameStatus` is written by `setGameStatus`.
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
  /** 1 kicked out of the room, 2 removed for being offline too long */
  bolKickOut: 0 as 0 | 1 | 2,

  /** The game that ended before the present one. */
  lastGameId: '' as Id,
  /** The game whose result is on its way. */
  awaitedResult: '' as Id,

  // phase and tips
  /** Nothing before the room's first status; 0 = no game yet. `phase` tells both as numbers. */
  gameStatus: '' as number | '',
  /**
   * The phase that the player was told of, with its game and captain; it may begin for the panels a
   * moment later.
   */
  announcedPhase: '',
  /** The next phase is announced, and the panels still show this one. */
  isPhasePast: false,
  /** Phase data of the running game; each family reads it by its own record. */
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
  /** A knife that is still to be paid. */
  unpaidKnife: null as SeatPick | null,
  tipList: [] as readonly GuideTip[],
  playerList: [] as readonly GuideTip[],
  tipObj: {} as Partial<GuideTip>,
  tipIsShow: false,

  // storyteller play
  showVoteModal: false,
  selVotePlayer: null as SeatUser | null,
  voteRecordList: [] as readonly StorytellerVoteRound[],
  isHistoryRequested: true,
  /** Where players put each other to the vote. */
  nominations: 'closed' as 'closed' | 'soon' | 'open',
  roundPkData: [] as readonly number[],
  badPerson: null as boolean | null,
  /** The seat that has the word, and the one that died last night. */
  talkPlayer: null as number | null,
  roundNightDieSeqId: null as number | null,
  userDieRound: null as number | null,
  /** Seconds that the phase still lasts, and those that it had lasted when it was first seen. */
  phaseLeft: 0,
  phaseAge: 0,

  // what the player's role does in a game without a storyteller
  characterSkillShow: false,
  roleInfo: null as RoleStep | null,
  /** Taps on the seats choose whom it is done to. */
  skillSelection: false,
  selectCharacter: [] as readonly number[],
  /** Nothing has been done tonight. */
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

  // messages: cursors, first-batch flags
  lastMsgId: 0,
  lastGameMsgId: 0,
  lastProcessId: 0,
  lastProcessBId: 0,
  lastFKillId: 0,
  lastFailFKillId: 0,
  lastNoticeFKillId: 0,
  onceGameMsg: true,
  /** Until the first answer that tells the messages of the room. */
  onceMsg: true,
  processList: [] as readonly GameMessage[],
  processBList: [] as readonly GameMessage[],
  /** Messages after `lastMsgId` that were pushed and taken. */
  pushedMsgIds: [] as readonly number[],
  /** From the change to the next game until its first messages: a push may still be of the last one. */
  leavesPushes: false,
  danmuTrack: 0,

  gameOverRes: null as GameOverRes | null,
})

/** What happens in the open room; each write counts. */
export const roomEvents = () => ({
  /** Which status was applied last; server time in seconds, so the next one may be of the same. */
  newestStatus: { gId: 0 as Id, serverTime: 0 },
  /** The player's move that the server has not answered yet. */
  sentMove: null as SentMove | null,
  /** The phase in which the server was asked for the votes, and has told them. */
  votesToldIn: '',
  /** Sounds to play one after another, in place of those that still play. */
  gameCBgAudioArray: [] as readonly SoundEffectRequest[],
  /** The room that the server has found for a spectator; the next search may find the same. */
  haveMatchRoomData: null as RoomPoolOffer | null,
})

/** The same kind of fields for what outlives a room. */
export const lastingState = () => ({
  /** Known before the room opens. */
  currentRoomBg: 1 as Id,
  /** A leave request is unanswered: the lobby must not bring the player back meanwhile. */
  exiting: false,
  /** The game whose result came last: it may come by two ways. */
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

/** The link to a room outlives its account. Only `room/entry/roomLink.ts` reads and writes it. */
export const roomLinkState = () => ({
  appOpenZoomId: '' as Id,
  appOldOpenZoomId: '' as Id,
})

/** Fields whose plain setter has a name of its own. */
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
