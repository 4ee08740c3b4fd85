/*
 * Assembles one flat store from separately created parts: fields, events, queues, locks, seat
 * notes and medals. Parts made with `fields` ignore a write of an equal value, while events and
 * queues trigger watchers for each new object. The refs are shallow, so lists and records are
 * replaced instead of changed in place. `resetRoom` resets the room's fields and events; `forget`
 * also covers the lasting fields, the notes and the sent invitations. Neither empties the queues
 * of gifts, bullet comments, reveals and clips.
 */
import { defineStore } from 'pinia'
import { computed, shallowRef } from 'vue'
import { systemInfo } from '@/kit'
import type { BarrageMessage, ChatMessage, GameMessage, GuideTip, Id, SeatUser } from '@/records'
import { countdown } from '../../countdown'
import { events, fields, persisted, queue, write } from '../../fields'
import { locks } from './locks'
import { medalQueue } from './medals'
import { seatNotes } from './notes'
import { lastingState, pendingLinkState, renamedState, roomEvents, roomState } from './state'
import type { ClipRequest, GiftShowItem, SeatPick } from './types'

export * from './tables'
export * from './types'
export { emptySeats, type KillModal } from './state'

/**
 * Checks only the type, so any stored string or number is accepted. Anything else is replaced by
 * ''.
 */
const isId = (stored: unknown): stored is Id => ['string', 'number'].includes(typeof stored)
/**
 * Compares ids as text, because an `Id` may be a number or a string: 7 and '7' are the same.
 */
const sameId = (a: unknown) => (b: unknown) => `${a}` === `${b}`

/**
 * State of the open room. Replies, pushes and taps change it, the room's components read it. It
 * contains no rules of the games.
 */
export const useGame = defineStore('game', () => {
  // Kept in a variable because its keys tell `resetRoom` which of the merged fields belong to the
  // room.
  const room = roomState()
  const state = fields({ ...room, ...lastingState() })
  // Events instead of fields, so that the same offer or sound arriving twice is noticed twice.
  const happening = events(roomEvents())
  const link = fields(pendingLinkState())
  // These setters are returned below under names that differ from their fields, such as `setStart`
  // for `isStart`.
  const renamed = fields(renamedState())
  const { refs } = state
  const lock = locks()
  const notes = seatNotes()
  const medals = medalQueue()

  // Both ids survive a restart of the app, and neither `resetRoom` nor `forget` changes them.
  const gameId = persisted('gameId', isId, '')
  const roomId = persisted('roomId', isId, '')

  const tip = shallowRef('游戏快开始啦，请尽快准备')
  const tipB = shallowRef('游戏即将开始，请准备')
  // The countdown behind `timerTime`, not the returned `phase`, which is derived from
  // `gameStatus`. Its `stop` isn't returned, but `setTimer(0)` has the same effect: the next tick
  // sees 0 and clears the interval.
  const phase = countdown()

  const offlinePlayer = shallowRef<readonly (SeatUser & { num: number })[]>([])
  const volumeSelf = shallowRef({ self: 0 })
  const killTimes = shallowRef(0)
  const gameChatScrollNum = shallowRef(0)
  const readList = shallowRef<readonly GuideTip[]>([])
  const shareOverList = shallowRef<readonly string[]>([])

  const gifts = queue<GiftShowItem>()
  const svgaGifts = queue<GiftShowItem>()
  const fullSvgaGifts = queue<GiftShowItem>()
  const barrage = queue<BarrageMessage>()
  const reveals = queue<GameMessage>()
  const clips = queue<ClipRequest>()

  const chooseTeamerId = shallowRef<readonly Id[]>([])
  const chooseTeamer = shallowRef<readonly SeatPick[]>([])

  /**
   * Creates a flag that is true until the game log is first read, so that old entries open no
   * notice. Setting the flag to true resets `cursor`, the id of the last notice that was read.
   */
  const untilFirstLog = (cursor: { value: number }) => {
    const flag = shallowRef(true)
    // Switching the flag off leaves the cursor alone, so notices that were already read stay read.
    const set = (on: boolean) => {
      flag.value = on
      if (on) cursor.value = 0
    }
    return { flag, set }
  }
  // Each kind of notice has its own flag and cursor, so resetting one doesn't affect the others.
  const onceFKill = untilFirstLog(refs.lastFKillId)
  const onceFailFKill = untilFirstLog(refs.lastFailFKillId)
  const onceNoticeFKill = untilFirstLog(refs.lastNoticeFKillId)

  // Assigns a new array, because pushing into the old one would trigger no watcher. Duplicates are
  // kept; callers that don't want them must check first.
  const append =
    <T>(list: { value: readonly T[] }) =>
    (item: T) =>
      void (list.value = [...list.value, item])

  return {
    ...refs,
    ...state.setters,
    resetFields: state.reset,
    resetRoom() {
      // The names must be passed: `reset` without names would also reset the lasting fields.
      state.reset(...(Object.keys(room) as (keyof typeof room)[]))
      happening.reset()
    },
    /** Call when the player signs out: resets what belongs to the account. */
    forget() {
      // Without names, this resets the room's fields and the lasting ones.
      state.reset()
      happening.reset()
      renamed.reset('gId', 'isVideo')
      notes.resetUserTagUserList()
      notes.clearGameBPlayerTag()
      shareOverList.value = []
      medals.putMedalAway()
    },
    ...happening.refs,
    ...happening.setters,
    ...link.refs,
    ...link.setters,

    ...renamed.refs,
    bindEngine: renamed.setters.setEngine,
    setgId: renamed.setters.setGId,
    setShareHousePeople: renamed.setters.setIsShareHouse,
    setGameTime: renamed.setters.setIsGameTime,
    setVideo: renamed.setters.setIsVideo,
    setWaitLoop: renamed.setters.setIsWaitLoop,
    setStart: renamed.setters.setIsStart,
    addAudioTime: renamed.setters.setAudioTime,
    // Stops the interval whose handle is in `audioTime`. The handle is then set to null, so
    // calling this again does nothing.
    clearAudioTime() {
      clearInterval(renamed.refs.audioTime.value ?? undefined)
      renamed.refs.audioTime.value = null
    },

    ...lock.refs,
    isFree: lock.isFree,
    take: lock.take,
    free: lock.free,
    underLock: lock.underLock,

    gameId: gameId.field,
    setGameId: gameId.set,
    roomId: roomId.field,
    setRoomId: roomId.set,

    tip,
    setTip: (text: string) => void (tip.value = text),
    tipB,
    setTipB: (text: string) => void (tipB.value = text),

    timerTime: phase.left,
    setTimer: phase.start,

    offlinePlayer,
    // Keeps the offline seats, with `num` as the place in the full list, counted from 1. If the
    // second and fourth of four seats are offline, the result has `num` 2 and 4. An equal result
    // keeps the old array, so repeated replies trigger no watcher.
    setOfflinePlayer: (seats: readonly SeatUser[]) =>
      write(
        offlinePlayer,
        seats.flatMap((seat, index) =>
          seat.userGame?.isOffline === 1 ? [{ ...seat, num: index + 1 }] : [],
        ),
      ),

    volumeSelf,
    // The object is new on each call, but `write` keeps the old one if `self` is the same.
    setVolumeSelf: (self: number) => write(volumeSelf, { self }),
    killTimes,
    // Runs through 0 to 4 and then starts again: 4 becomes 0.
    killTimesAdd: () => void (killTimes.value = (killTimes.value + 1) % 5),
    // Adding 4 modulo 5 is one step back without going below 0: 3 becomes 2, and 0 becomes 4.
    killTimesReduce: () => void (killTimes.value = (killTimes.value + 4) % 5),

    // queues of gifts, bullet comments, revealed cards and sound clips
    waitGiftList: gifts.list,
    pushWaitGiftList: gifts.push,
    shiftWaitGiftList: gifts.shift,
    clearWatiGiftList: gifts.clear,
    waitSvgaGiftList: svgaGifts.list,
    pushWaitSvgaGiftList: svgaGifts.push,
    shiftWaitSvgaGiftList: svgaGifts.shift,
    clearWaitSvgaGiftList: svgaGifts.clear,
    waitFullSvgaGiftList: fullSvgaGifts.list,
    pushWaitFullSvgaGiftList: fullSvgaGifts.push,
    shiftWaitFullSvgaGiftList: fullSvgaGifts.shift,
    clearWaitFullSvgaGiftList: fullSvgaGifts.clear,
    waitDanMuList: barrage.list,
    pushWaitDanMuList: barrage.push,
    shiftWaitDanMuList: barrage.shift,
    clearWatiDanMuList: barrage.clear,
    waitQueryList: reveals.list,
    pushWaitQueryList: reveals.push,
    shiftWaitQueryList: reveals.shift,
    claerWaitQueryList: reveals.clear,
    waitPlayAudio: clips.list,
    /** Queues a clip once the running code has ended and made its other changes to the store. */
    pushWaitPlayAudio: (clip: ClipRequest) => void setTimeout(() => clips.push(clip)),
    shiftWaitPlayAudio: clips.shift,
    clearWaitPlayAudio: clips.clear,

    onceFKill: onceFKill.flag,
    setOnceFKill: onceFKill.set,
    onceFailFKill: onceFailFKill.flag,
    setOnceFailFKill: onceFailFKill.set,
    onceNoticeFKill: onceNoticeFKill.flag,
    setOnceNoticeFKill: onceNoticeFKill.set,

    // the game log
    pushProcessList: append(refs.processList),
    // The list and the id of its last entry are reset together, so that they keep matching.
    clearProcessList() {
      refs.processList.value = []
      refs.lastProcessId.value = 0
    },
    pushProcessBList: append(refs.processBList),
    clearProcessBList() {
      refs.processBList.value = []
      refs.lastProcessBId.value = 0
    },

    ...medals,

    // guide tips
    readList,
    // A tip whose `gmsg_id` is already in the list is ignored, so the first version of it stays.
    setReadList(tip: GuideTip) {
      if (!readList.value.some(({ gmsg_id }) => gmsg_id === tip.gmsg_id)) append(readList)(tip)
    },
    readListClear: () => void (readList.value = []),
    // Unlike the `shift` of a queue, this assigns a new array even if the list is empty, which
    // triggers watchers.
    shiftPlayerList: () => void (refs.playerList.value = refs.playerList.value.slice(1)),

    // players whom the captain has picked: ids and seats, in the same order
    chooseTeamerId,
    setChooseTeamerId: (ids: readonly Id[]) => void (chooseTeamerId.value = ids),
    pushChooseTeamerId: append(chooseTeamerId),
    // Removes the id only here. The caller must also call `deleteChooseTeamer`, or the two lists
    // no longer match.
    deleteChooseTeamerId(id: Id) {
      chooseTeamerId.value = chooseTeamerId.value.filter((other) => !sameId(id)(other))
    },
    clearChooseTeamerId: () => void (chooseTeamerId.value = []),
    chooseTeamer,
    setChooseTeamer: (picks: readonly SeatPick[]) => void (chooseTeamer.value = picks),
    pushChooseTeamer: append(chooseTeamer),
    deleteChooseTeamer(id: Id) {
      chooseTeamer.value = chooseTeamer.value.filter((pick) => !sameId(id)(pick.id))
    },
    clearChooseTeamer: () => void (chooseTeamer.value = []),

    ...notes,

    // invitations already sent in this game
    shareOverList,
    pushShareOverList: append(shareOverList),
    clearShareOverList: () => void (shareOverList.value = []),

    clearSelVotePlayer: () => void (refs.selVotePlayer.value = null),

    // in-game chat
    gameChatScrollNum,
    // The number itself has no meaning to the store; it grows with each call, so that watchers run
    // each time.
    changeGameChatScrollNum: () => void (gameChatScrollNum.value += 1),
    clearLocalChatData: () => void (refs.localChatData.value = {}),
    // Replaces all messages under one key and keeps those under the others. The outer object is
    // copied, because a shallow ref doesn't notice a changed property.
    setLocalChatDataSon: ({ key, data }: { key: Id; data: readonly ChatMessage[] }) =>
      void (refs.localChatData.value = { ...refs.localChatData.value, [key]: data }),
    // Adds one message to the end. A key without messages starts with an empty list.
    pushLocalChatDataSon({ key, item }: { key: Id; item: ChatMessage }) {
      const rows = refs.localChatData.value[key] ?? []
      refs.localChatData.value = { ...refs.localChatData.value, [key]: [...rows, item] }
    },

    // derived
    /** Phase of the game as a number; below 0 before the room's first status, 0 = no game yet. */
    phase: computed(() => (refs.gameStatus.value === '' ? -1 : refs.gameStatus.value)),
    isHost: computed(() => refs.gameSelf.value?.isHost ?? false),
    isLong: computed(() => {
      const { screenHeight, screenWidth } = systemInfo()
      // Height divided by width: 812 by 375 gives about 2.17 and counts as long, 667 by 375 about
      // 1.78 and doesn't. A wide screen of 1024 by 768, about 1.33, also returns true.
      const ratio = screenHeight / screenWidth
      return ratio > 1.99 || ratio < 1.6
    }),
  }
})
