import { computed, ref, watch } from 'vue'
import {
  keepAwake,
  onBackPress,
  onHide,
  onLoad,
  onShow,
  onUnload,
  setBackSwipe,
  switchTab,
  useSetPageQuery,
  useWhenShown,
} from '@/kit'
import { type Id, sameId, waitingPhase } from '@/records'
import { useDownload, useGame, useUser } from '@/store'
import { $Socket } from '@/server/webSocket'
import { closeWhenAway } from '@/room/voice/closeWhenAway'
import { framePainted, useDelay } from '@/utils/timers'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { clearAllStatus, clearGame } from './clearAllStatus'
import { isRoomMinimised, keepVoice, minimiseRoom, stopBackgroundWork } from './minimisedRoom'
import { kickTexts } from './kick'
import { isEmptyReply, stateIn } from './newStatus'
import { leaveRoom } from './leaveRoom'
import { isPlaying, keepMissedResult } from './nextGame'
import { endLink } from './roomLink'
import type { RoomSpec } from './roomSpec'
import { useExitNotice } from './useExitNotice'
import { useLeaving } from './useLeaving'
import { useNetworkTips } from './useNetworkTips'
import { useNextGame } from './useNextGame'
import { useRoomTypeChange } from './useRoomTypeChange'
import { useRoomPolls } from './useRoomPolls'
import { useRoomPool } from './useRoomPool'
import { useSmallScreen } from './useSmallScreen'
import { useHasRecharged } from './useHasRecharged'

const home = '/pages/tabbar/index/index'
/** Highest phase number in all games: the end of a team-vote game. */
const highestGamePhase = 19_000
/** Longest wait for the first status before panels, wallet and voice load without it, in ms. */
const maxWaitForStatus = 1000

/**
 * Runs a room from entering to leaving: polls, the next game in the same room, removal by the
 * server and network changes. Rooms without a voice channel pass no `voice`.
 */
export const useRoomSession = <Reply>(room: RoomSpec<Reply>, voice?: RoomVoice) => {
  const game = useGame()
  const user = useUser()
  const setQuery = useSetPageQuery()
  /** Runs a step once this page is visible: it must not interrupt a payment on another page. */
  const whenShown = useWhenShown()
  const isShown = ref(false)
  const readiness = useDelay()
  const { haveRecharge, refreshWallet } = useHasRecharged()

  /**
   * Whether the first status was shown or is late. Panels, wallet and voice wait for this, so that
   * the seats appear sooner.
   */
  const isReady = ref(false)
  const setReadyAfter = (ms: number) => readiness.start(ms, () => (isReady.value = true))
  let hasStatus = false
  /** Whether the player entered as a spectator: opening the room resets `game.bolSpectator`. */
  const enteredAsSpectator = game.bolSpectator
  /** Shows the result of a game that ended while the room was minimised. */
  let showMissedResult: (() => void) | undefined

  /** Drops a tapped link to this room: it would bring the player back after leaving the room. */
  const endLinkToRoom = () => {
    // Keep the link if the player may need it to return: after a removal, between games, or if a
    // spectator has minimised the room.
    const isOutside =
      game.bolKickOut || isBetweenGames() || (game.bolSpectator && isRoomMinimised())
    if (!isOutside) endLink(game.roomId)
  }

  const goHome = () => whenShown(() => void switchTab(home))
  const leaving = useLeaving({ ...room, refreshStatus: () => polls.refreshStatus() }, goHome)
  const polls = useRoomPolls({
    ...room,
    applyStatus(reply) {
      // Skip a status of another room type, whose page opens later. Polls go on, to keep the seat.
      if (typeChange.handleOtherType(reply)) return
      room.applyStatus(reply)
      game.setVideo(false)
      if (isEmptyReply(reply)) leaving.onEmptyReply()
      if (stateIn(reply)) {
        leaving.onStatus()
        if (!isRunning.value) showMissedResult?.()
        showMissedResult = undefined
        endLinkToRoom()
      }
      // Load panels, wallet and voice after the frame that shows the seats.
      if (!hasStatus) void framePainted().then(() => setReadyAfter(0))
      hasStatus = true
    },
  })

  // `isVideo` means that the home tab has reopened the room, normally because a game is running.
  const isRunning = computed(
    () => game.isVideo || (game.phase > waitingPhase && game.phase < room.overPhase),
  )
  const canExit = computed(() => game.bolSpectator || !isRunning.value)

  // Close the last game's result when the next game begins: spectators may still have it open.
  watch(isRunning, (runs) => runs && game.setGameOverRes(null))
  // Close a result that arrives during the next game, e.g. because the phone has slept.
  watch(
    () =>
      isRunning.value &&
      isPlaying() &&
      !!game.gameOverRes &&
      ![0, game.gameId].some((gId) => sameId(gId, game.resultGId)),
    (isLate) => isLate && game.setGameOverRes(null),
  )

  const exitNotice = useExitNotice(goHome)

  /** Drops an invitation to this room: only a player who was removed can still use it. */
  const dropInvitation = () => {
    if (game.bolKickOut) return
    const notice = user.PushNoticeConetnt
    if (notice?.type === 2 && sameId(notice.zroom_id, game.roomId)) user.setPushNoticeConetnt(null)
  }
  watch(() => user.PushNoticeConetnt, dropInvitation)

  const open = (gId: Id, zId: Id) => {
    stopBackgroundWork()
    if (!sameId(gId, game.gameId)) clearGame()
    if (sameId(zId, game.roomId)) showMissedResult = keepMissedResult(clearAllStatus)
    else clearAllStatus()
    game.setGameId(gId)
    game.setRoomId(zId)
    dropInvitation()
    game.setInGame(true)
    polls.start()
  }

  onLoad(({ gId = '', zId = '' }) => {
    open(gId, zId)
    keepAwake(true)
    setReadyAfter(maxWaitForStatus)
  })

  const fetchFiles = async () => {
    const download = useDownload()
    const missing = await download.getNeedDownFileArr()
    if (!download.downloading) await download.downFiles(missing)
  }

  watch([isReady, isShown], ([ready, shown], [wasReady]) => {
    if (!ready) return
    if (!wasReady && !game.bolKickOut) void voice?.join()
    if (!shown) return
    if (room.hasWallet !== false) void refreshWallet()
    if (room.fetchesFiles)
      fetchFiles().catch((error) => console.warn('room files could not be downloaded', error))
  })

  useSmallScreen()

  onShow(() => {
    isShown.value = true
    polls.resume()
    if (room.startsNextGameMuted && game.phase === waitingPhase) voice?.close()
    voice?.renew()
  })

  onHide(() => {
    isShown.value = false
    // Don't pause the polls of a minimised room: it has no page that could resume them.
    if (!game.hangRoomBool) polls.pause()
    $Socket?.start()
    if (room.hasPooling !== false) useRoomPool().stop()
  })

  if (voice && room.closeMicrophoneAfter) closeWhenAway(voice.close, room.closeMicrophoneAfter)

  if (room.hasNetworkTips !== false)
    useNetworkTips(() => {
      if (!voice?.isSay.value) voice?.mute()
      polls.refreshStatus()
    })

  const { isLeaving } = leaving
  const { isBetweenGames } = useNextGame(room.join, {
    isLeaving,
    onBegin() {
      void polls.showLastMessages()
      if (room.startsNextGameMuted) voice?.close()
    },
    onJoined() {
      // Change the game in the page's address only after joining that game: a reload opens the game
      // in the address, but doesn't join it.
      setQuery({ gId: `${game.gameId}` })
      polls.start()
      if (room.rejoinsVoice) void voice?.join()
    },
    onGiveUp: (reason) => exitNotice.show(game.bolKickOut ? kickTexts[game.bolKickOut] : reason),
  })
  const typeChange = useRoomTypeChange(room, { whenShown, isBetweenGames, isLeaving })

  // Between two games, a removal doesn't count yet: the next game may still let the player in.
  watch(
    () => (isBetweenGames() ? 0 : game.bolKickOut),
    (kick) => kick && exitNotice.show(kickTexts[kick]),
  )

  // No back gesture before the first status: it is unknown then whether a game is running.
  const swipesBack = computed(() => !!room.hasBackSwipe && canExit.value && game.phase >= 0)
  watch([isShown, swipesBack], ([shown, swipes]) => shown && setBackSwipe(swipes))
  onBackPress((from) => {
    if (from !== 'backbutton') return
    if (game.phase > waitingPhase && game.phase < highestGamePhase) return true
    if (!room.keepsSeat || (game.phase < 0 ? enteredAsSpectator : game.bolSpectator)) return
    // Minimise the room: the server keeps the seat only as long as the room is polled.
    voice?.close()
    minimise()
    return game.hangRoomBool
  })

  const minimise = () => {
    // If the player was removed or is leaving, there is no room to minimise.
    if (game.bolKickOut || leaving.isLeaving()) return
    // If the page hasn't joined the voice channel yet, join now: the page is about to close.
    if (!isReady.value) void voice?.join()
    minimiseRoom(room.askStatus)
    goHome()
  }

  /**
   * Called when the player taps the back arrow: minimises the room or leaves the page. If a running
   * game prevents that, only closes the microphone, unless it is the player's turn to speak.
   */
  const onBack = () => {
    if (exitNotice.skipResult()) return
    if (room.arrow === 'minimise') return minimise()
    if (!voice?.isTurnToSpeak.value) voice?.close()
    if (!canExit.value) return
    if (room.arrow === 'leave') return leaving.leave()
    goHome()
  }

  onUnload(() => {
    // Keep the screen on for a minimised room: a sleeping phone would stop the players' voices.
    if (game.hangRoomBool) {
      polls.pollStatusOnly()
      if (voice) keepVoice(voice, room.closeMicrophoneAfter)
      return
    }
    keepAwake(false)
    polls.stop()
    // Leave the room, but not if the player keeps the seat or has left already, or if the page
    // closes only because the page of another room type replaces it.
    if (room.keepsSeat) game.setLoadBool(false)
    else if (!typeChange.isFollowing && !leaving.isOut()) void leaveRoom(game.gameId)
    clearAllStatus()
  })

  return {
    isReady,
    haveRecharge,
    canExit,
    onBack,
    leadsBack: () => room.arrow === 'minimise' || canExit.value,
    leave: leaving.leave,
    minimise,
    /** Shows another room of the same type on this page, after the player has joined it. */
    moveTo({ gId, zId }: { gId: Id; zId: Id }) {
      open(gId, zId)
      setQuery({ gId: `${gId}`, zId: `${zId}` })
      void voice?.join()
    },
    refreshStatus: polls.refreshStatus,
    refreshAll: polls.refreshAll,
  }
}
