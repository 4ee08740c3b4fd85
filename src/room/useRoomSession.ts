/*
 * Keeps one poll for the room's status and one for its messages, and hands the replies to the
 * functions in `room`. Loading the page clears the last room's state, stores the new ids, starts
 * the polls and joins the voice channel. From then on, watchers on the store decide what happens:
 * a new game id joins that game and restarts the polls, a new room type can redirect to another
 * page, and a kick sends the player home. Unloading the page stops the polls and resets shared
 * state.
 */
import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import {
  keepAwake,
  onBackPress,
  onHide,
  onLoad,
  onShow,
  onUnload,
  redirectTo,
  setBackSwipe,
  storage,
  switchTab,
  systemInfo,
  toast,
  withQuery,
} from '@/kit'
import { ApiErrno, type ImReply, type MessageReply, type UserRecord } from '@/records'
import { useGame } from '@/store'
import { type Poll, startPoll } from '@/utils/poll'
import { leaveRoom } from './leaveRoom'
import { useDelay } from './timers'
import { useNetworkTips } from './useNetworkTips'
import type { RoomVoice } from './useRoomVoice'

const home = '/pages/tabbar/index/index'
const smallScreen = 650
const kickDelay = 1500
const retryDelay = 2000
/**
 * Retries after the first request, so a game is asked for at most four times.
 */
const mostRetries = 3

const kickTexts = { 1: '您已被踢出房间', 2: '因长时间离线，您已离开房间' } as const

type Ask<Reply> = (p: {
  uId: string
  gameId: string | number
  lastMId: number
}) => Promise<ImReply<Reply>>

/** What tells one kind of room from the others. */
export interface RoomSpec<Status> {
  /** A room that has become one of another type is not left when its page goes. */
  readonly zType: number
  readonly overPhase: number
  readonly pollEvery: number
  readonly askStatus: Ask<Status>
  readonly askMessages: Ask<MessageReply>
  readonly applyStatus: (reply: ImReply<Status>) => void
  readonly applyMessages: (reply: ImReply<MessageReply>) => void
  /** The microphone closes when the page has been hidden for this long. */
  readonly closeMicrophoneAfter: number
}

/**
 * Everything that lasts as long as the player is in a room: entry, the two polls, the next game of
 * the same room, kicks, network changes and leaving.
 */
export const useRoomSession = <Status>(room: RoomSpec<Status>, voice: RoomVoice) => {
  const game = useGame()
  const haveRecharge = ref(false)
  const hiding = useDelay()
  const retry = useDelay()
  const farewell = useDelay()

  // Both limits are exclusive: phase 1000 and `overPhase` itself don't count as running, and
  // neither does the 0 that is set on entry.
  const isRunning = computed(() => {
    const phase = Number(game.gameStatus)
    return phase > 1000 && phase < room.overPhase
  })
  // Spectators can leave at any time, players only while no game is running.
  const canExit = computed(() => game.bolSpectator || !isRunning.value)

  let polls: Poll[] = []
  // The same polls as in `polls`, but by name, so that one of them can be asked alone. While it is
  // undefined, `refreshStatus` does nothing.
  let refreshing: { status: Poll; messages: Poll } | undefined

  const resetMessages = () => {
    game.setOnceDanMu(true)
    game.setOnceGift(true)
    game.setOnceFKill(true)
    game.setOnceFailFKill(true)
    game.setOnceNoticeFKill(true)
    game.clearWatiDanMuList()
    game.clearWatiGiftList()
    game.clearProcessList()
    game.setLastMsgId(0)
    game.setLastGameMsgId(0)
  }

  const poll = <Reply>(ask: Ask<Reply>, take: (reply: ImReply<Reply>) => void) =>
    startPoll({
      every: room.pollEvery,
      subject: () => game.gameId || undefined,
      ask: (gameId) => ask({ uId: storage.get('uid') as string, gameId, lastMId: 0 }),
      take,
    })

  const stopPolls = () => {
    polls.forEach((running) => running.stop())
    polls = []
    refreshing = undefined
  }

  const startPolls = () => {
    // Stop the earlier polls first: otherwise they would go on beside the new ones, and nothing
    // would hold them any more to stop them.
    stopPolls()
    resetMessages()
    refreshing = {
      status: poll(room.askStatus, room.applyStatus),
      messages: poll(room.askMessages, room.applyMessages),
    }
    polls = Object.values(refreshing)
  }

  /** Shows the effect of an own action at once. */
  const refreshStatus = () => void refreshing?.status.ask()
  const refreshAll = () => polls.forEach((running) => void running.ask())

  const forgetGifts = () => {
    game.setOverDanMuIdList([])
    game.setOverGiftIdList([])
    game.setOverSvgaGiftIdList([])
    game.clearWaitSvgaGiftList()
    game.clearWaitFullSvgaGiftList()
  }

  // --- entry ---------------------------------------------------------------------------------

  /** What the last room left in the store must not count as this room's state. */
  const forgetLastRoom = () => {
    game.setGameStatus(0)
    game.setStatusData(null)
    game.setTaskResult(null)
    game.setCurrentCaptain(-1)
    game.setVideoSeqId('')
    game.setSelectRoleConf(null)
    game.setZType(null)
  }

  onLoad(({ gId = '', zId = '' }) => {
    // This must come before the polls start, or it could wipe out values that a first reply has
    // stored.
    forgetLastRoom()
    game.setGameId(gId)
    game.setRoomId(zId)
    game.setInGame(true)
    game.setOnceGameMsg(true)
    game.setOnceMsg(true)
    startPolls()
    refreshStatus()
    void voice.join()
    setBackSwipe(false)
    void keepAwake(true)
  })

  const refreshWallet = async () => {
    // A failed request becomes undefined and counts as not accepted: `haveRecharge` turns false,
    // but the stored number of coins stays.
    const reply = await $API.user.getCoinNum(storage.get('uid') as string).catch(() => undefined)
    const accepted = reply?.error.errno === ApiErrno.ok
    haveRecharge.value = accepted && Number(reply.haveRecharge) === 1
    if (!accepted) return
    const userInfo = storage.get('userInfo') as UserRecord
    // Copy both levels, so that only `coinNum` changes and the user's other stored values are
    // kept.
    const userAsset = { ...userInfo.userAsset, coinNum: reply.coinNum }
    storage.set('userInfo', { ...userInfo, userAsset })
  }

  onShow(() => {
    const { platform, windowHeight } = systemInfo()
    game.setScreenSmall(platform === 'android' && windowHeight <= smallScreen)
    // The player is back in time, so the microphone needn't close.
    hiding.cancel()
    void refreshWallet()
  })

  onHide(() => {
    void $API.game
      .gameBSpell({ uId: storage.get('uid') as string, zId: game.roomId, type: 2 })
      .then(() => game.setShareHousePeople(false))
      .catch(() => {})
    hiding.start(room.closeMicrophoneAfter, voice.close)
  })

  useNetworkTips(() => {
    if (!voice.isSay.value) voice.close()
  })

  // --- the next game of the same room ----------------------------------------------------------

  const goHome = () => void switchTab(home)

  // Joins the game, or watches it if the player is a spectator, and starts the polls only once the
  // server accepts. After a failure it calls itself again with a higher `retries`: requests 1 to 4
  // run with 0 to 3, each 2 seconds after the last failure. If the fourth fails too, the player
  // sees a message and goes home 1.5 seconds later.
  const joinNextGame = async (gId: string | number, retries = 0): Promise<void> => {
    const reply = await $API.game
      .submitAction({
        uId: storage.get('uid') as string,
        gId,
        actionType: game.bolSpectator ? 'spectate' : 'join',
      })
      .catch(() => undefined)
    // Another game may have replaced this one during the request. Its own call takes care of it,
    // so this reply is dropped and not retried.
    if (game.gameId !== gId) return
    if (reply?.error.errno === ApiErrno.ok) {
      const background = reply.zroom?.backGroundIndex
      if (background !== undefined) game.setCurrentRoomBg(background)
      startPolls()
      return voice.join()
    }
    if (retries < mostRetries) {
      return retry.start(retryDelay, () => void joinNextGame(gId, retries + 1))
    }
    toast('游戏链接异常，请重新连接')
    farewell.start(kickDelay, goHome)
  }

  watch(
    () => game.newGameId,
    (gId) => {
      if (!gId || gId === game.gameId) return
      // Store the id before joining: `joinNextGame` ignores a reply if its game isn't the stored
      // one.
      game.setGameId(gId)
      game.clearShareOverList()
      forgetGifts()
      game.setOnceDanMu(false)
      void joinNextGame(gId)
    },
  )

  // --- the host turned the room into another kind ----------------------------------------------

  const typePages: Readonly<Record<number, string>> = { 3: '/pages/affair/gameH/gameH' }

  watch(
    () => game.zType,
    (zType) => {
      // No type (null) looks up -1, which has no page, so clearing the type on entry redirects
      // nobody.
      const page = typePages[zType ?? -1]
      if (!page) return
      // Stop the polls before redirecting, so that they ask for nothing more on behalf of the page
      // that is going.
      stopPolls()
      game.clearShareOverList()
      forgetGifts()
      game.setGameSelf(null)
      void redirectTo(withQuery(page, { gId: game.gameId, zId: game.roomId }))
    },
  )

  // --- leaving ---------------------------------------------------------------------------------

  watch(
    () => game.bolKickOut,
    (kick) => {
      // 0 means that the player wasn't kicked; the other values choose the text.
      if (!kick) return
      toast(kickTexts[kick])
      // The delay leaves time to read the message before the page changes.
      farewell.start(kickDelay, goHome)
    },
  )

  watch(canExit, setBackSwipe)
  onBackPress((from) => from === 'backbutton' && isRunning.value)

  /** The back arrow: during a game it only closes a player's microphone. */
  const onBack = async () => {
    // Block the swipe while the request to leave is under way. If the server doesn't accept it,
    // the last line of this function sets the swipe by `canExit` again, which may have changed
    // meanwhile.
    setBackSwipe(false)
    voice.close()
    if (!canExit.value) return
    const reply = await leaveRoom(game.gameId)
    if (reply?.error.errno === ApiErrno.ok) return goHome()
    setBackSwipe(canExit.value)
  }

  onUnload(() => {
    stopPolls()
    game.setHaveMatchRoomData(null)
    game.setShareHousePeople(false)
    game.setInGame(false)
    game.clearProcessList()
    game.clearWatiDanMuList()
    game.clearWatiGiftList()
    forgetGifts()
    game.setBolKickOut(0)
    game.free('isSvgaLock')
    game.free('isFullSvgaLock')
    game.resetUserTagUserList()
    // Without a type in the store, the room counts as unchanged and is left. If the store has
    // another type, the room goes on in its new page, and leaving here would take the player out
    // of it.
    if ((game.zType ?? room.zType) === room.zType) void leaveRoom(game.gameId)
    void keepAwake(false)
  })

  return { haveRecharge, isRunning, canExit, refreshStatus, refreshAll, onBack }
}
