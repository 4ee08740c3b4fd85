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
  toast,
  usePageQuery,
  withQuery,
} from '@/kit'
import { ApiErrno, isSet } from '@/records'
import { useGame } from '@/store'
import { keepBalance } from '@/account/profile'
import { forgetShows } from './forgetRoom'
import { leaveRoom } from './leaveRoom'
import { useDelay } from '@/room/frame/timers'
import { useNetworkTips } from './useNetworkTips'
import { type RoomPollSpec, useRoomPolls } from './useRoomPolls'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { useSmallScreen } from './useSmallScreen'

const home = '/pages/tabbar/index/index'
const kickDelay = 1500
const retryDelay = 2000
const mostRetries = 3

const kickTexts = { 1: '您已被踢出房间', 2: '因长时间离线，您已离开房间' } as const

/** What tells one kind of room from the others. */
export interface RoomSpec<Status> extends RoomPollSpec<Status> {
  readonly zType: number
  /** Pages by the type that the host may turn this room into. */
  readonly typePages: Readonly<Record<number, string>>
  readonly overPhase: number
  /** The microphone closes when the page has been hidden for this long. */
  readonly closeMicrophoneAfter: number
}

/**
 * Everything that lasts as long as the player is in a room: entry, the two polls, the next game of
 * the same room, kicks, network changes and leaving.
 */
export const useRoomSession = <Status>(room: RoomSpec<Status>, voice: RoomVoice) => {
  const game = useGame()
  const setQuery = usePageQuery()
  const haveRecharge = ref(false)
  const isShown = ref(false)
  const polls = useRoomPolls(room)
  const hiding = useDelay()
  const retry = useDelay()
  const walletRetry = useDelay()
  const farewell = useDelay()

  const isRunning = computed(() => {
    const phase = Number(game.gameStatus)
    return phase > 1000 && phase < room.overPhase
  })
  const canExit = computed(() => game.bolSpectator || !isRunning.value)

  let gone = false

  const forgetGifts = () => {
    game.setOverDanMuIdList([])
    game.setOverGiftIdList([])
    game.setOverSvgaGiftIdList([])
    game.clearWaitSvgaGiftList()
    game.clearWaitFullSvgaGiftList()
  }

  /** What the last room left in the store must not count as this room's state. */
  const forgetLastRoom = () => {
    game.resetFields(
      'gameStatus',
      'statusData',
      'taskResult',
      'currentCaptain',
      'videoSeqId',
      'selectRoleConf',
      'zType',
      'newGameId',
      'bolSpectator',
      'gameSelf',
      'gameUserList',
    )
    game.setStart(false)
  }

  onLoad(({ gId = '', zId = '' }) => {
    forgetLastRoom()
    game.setGameId(gId)
    game.setRoomId(zId)
    game.setInGame(true)
    game.setOnceGameMsg(true)
    game.setOnceMsg(true)
    polls.start()
    polls.refreshStatus()
    void voice.join()
    keepAwake(true)
  })

  /** No answer says nothing of the wallet: the wheel stays as it is until there is one. */
  const refreshWallet = async (): Promise<void> => {
    const reply = await $API.user.getCoinNum(storage.get('uid')).catch(() => undefined)
    if (!reply) return walletRetry.start(retryDelay, () => void refreshWallet())
    const accepted = reply.error.errno === ApiErrno.ok
    haveRecharge.value = accepted && isSet(reply.haveRecharge)
    if (accepted) keepBalance(reply)
  }

  useSmallScreen()

  onShow(() => {
    isShown.value = true
    hiding.cancel()
    void refreshWallet()
  })

  onHide(() => {
    isShown.value = false
    void $API.game
      .gameBSpell({ uId: storage.get('uid'), zId: game.roomId, type: 2 })
      .then(() => game.setShareHousePeople(false))
      .catch(() => {})
    hiding.start(room.closeMicrophoneAfter, voice.close)
  })

  useNetworkTips(() => {
    if (!voice.isSay.value) voice.mute()
  })

  const goHome = () => void switchTab(home)

  const joinNextGame = async (gId: string | number, retries = 0): Promise<void> => {
    const reply = await $API.game
      .submitAction({
        uId: storage.get('uid'),
        gId,
        actionType: game.bolSpectator ? 'spectate' : 'join',
      })
      .catch(() => undefined)
    if (gone || game.gameId !== gId) return
    if (reply?.error.errno === ApiErrno.ok) {
      const background = reply.zroom?.backGroundIndex
      if (background !== undefined) game.setCurrentRoomBg(background)
      polls.start()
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
      game.setGameId(gId)
      setQuery({ gId: `${gId}` })
      game.clearShareOverList()
      forgetGifts()
      game.setOnceDanMu(false)
      void joinNextGame(gId)
    },
  )

  // The host turned the room into another kind.
  watch(
    () => game.zType,
    (zType) => {
      const page = room.typePages[zType ?? room.zType]
      if (!page) return
      polls.stop()
      game.clearShareOverList()
      forgetGifts()
      game.setBolSpectator(false)
      game.setGameSelf(null)
      void redirectTo(withQuery(page, { gId: game.gameId, zId: game.roomId }))
    },
  )

  watch(
    () => game.bolKickOut,
    (kick) => {
      if (!kick) return
      toast(kickTexts[kick])
      farewell.start(kickDelay, goHome)
    },
  )

  // Before the first reply nobody knows whether a game runs.
  const swipesBack = computed(() => canExit.value && game.gameStatus !== 0)
  watch([isShown, swipesBack], ([shown, swipes]) => shown && setBackSwipe(swipes))
  onBackPress((from) => from === 'backbutton' && isRunning.value)

  /** The back arrow: during a game it only silences a player's microphone. */
  const onBack = async () => {
    voice.mute()
    if (!canExit.value) return
    const reply = await leaveRoom(game.gameId)
    if (reply?.error.errno === ApiErrno.ok) goHome()
  }

  onUnload(() => {
    gone = true
    polls.stop()
    game.setHaveMatchRoomData(null)
    game.setShareHousePeople(false)
    game.setInGame(false)
    game.clearProcessList()
    forgetShows()
    game.setBolKickOut(0)
    game.resetUserTagUserList()
    // Somebody who moves with his room to another page stays in it.
    if ((game.zType ?? room.zType) === room.zType) void leaveRoom(game.gameId)
    keepAwake(false)
  })

  return {
    haveRecharge,
    onBack,
    refreshStatus: polls.refreshStatus,
    refreshAll: polls.refreshAll,
  }
}
