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
import { endLink } from '@/room/entry/roomLink'
import { useRoomPool } from '@/room/people/useRoomPool'
import { closeWhenAway } from '@/room/voice/closeWhenAway'
import { framePainted, useDelay } from '@/utils/timers'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { clearAllStatus, clearGame } from './clearAllStatus'
import { isRoomMinimised, keepVoice, minimiseRoom, stopMinimisedRoom } from './minimisedRoom'
import { kickTexts } from './kick'
import { isEmptyReply, stateIn } from './newStatus'
import { leaveRoom } from './leaveRoom'
import { isPlaying, keepMissedResult } from './nextGame'
import type { RoomSpec } from './roomSpec'
import { useExitNotice } from './useExitNotice'
import { useLeaving } from './useLeaving'
import { useNetworkTips } from './useNetworkTips'
import { useNextGame } from './useNextGame'
import { useOtherKind } from './useOtherKind'
import { useRoomPolls } from './useRoomPolls'
import { useSmallScreen } from './useSmallScreen'
import { useWallet } from './useWallet'

const home = '/pages/tabbar/index/index'
/** Above the last phase of every game. */
const noGame = 19_000
/** The first seats stand by then, or the server is slow. */
const firstStatusTime = 1000

/**
 * Everything that lasts as long as the player is in a room: entry, the polls, the next game of the
 * same room, kicks, network changes and leaving. Rooms without a voice channel give no `voice`.
 */
export const useRoomSession = <Reply>(room: RoomSpec<Reply>, voice?: RoomVoice) => {
  const game = useGame()
  const user = useUser()
  const setQuery = useSetPageQuery()
  /** Who is paying on another page, or has the phone in his pocket, is not torn away. */
  const whenShown = useWhenShown()
  const isShown = ref(false)
  const readiness = useDelay()
  const { haveRecharge, refreshWallet } = useWallet()

  /**
   * The first seats are there. What the player does not see at once waits for them: panels, wallet
   * and voice.
   */
  const isReady = ref(false)
  const getReady = (ms: number) => readiness.start(ms, () => (isReady.value = true))
  let hasStatus = false
  /** Whether the player entered as a spectator; later, each status tells it. */
  const cameToWatch = game.bolSpectator
  /** Shows how a game ended while the room was minimised. */
  let showMissed: (() => void) | undefined

  /** The link by which he came back to this room must not pull him in again when he has left it. */
  const endOwnLink = () => {
    // The next game may have begun without him; who watches from the bubble is still led in by it.
    const isOutside =
      game.bolKickOut || isBetweenGames() || (game.bolSpectator && isRoomMinimised())
    if (!isOutside) endLink(game.roomId)
  }

  const goHome = () => whenShown(() => void switchTab(home))
  const leaving = useLeaving({ ...room, refreshStatus: () => polls.refreshStatus() }, goHome)
  const polls = useRoomPolls({
    ...room,
    applyStatus(reply) {
      // The polls go on until the page of that kind opens: they keep the seat.
      if (kind.takeOther(reply)) return
      room.applyStatus(reply)
      game.setVideo(false)
      if (isEmptyReply(reply)) leaving.onEmptyReply()
      if (stateIn(reply)) {
        leaving.onStatus()
        if (!isRunning.value) showMissed?.()
        showMissed = undefined
        endOwnLink()
      }
      // After the frame that shows the seats.
      if (!hasStatus) void framePainted().then(() => getReady(0))
      hasStatus = true
    },
  })

  // The lobby brings players back only into running games.
  const isRunning = computed(
    () => game.isVideo || (game.phase > waitingPhase && game.phase < room.overPhase),
  )
  const canExit = computed(() => game.bolSpectator || !isRunning.value)

  // Who only watches may still be reading how the last game ended.
  watch(isRunning, (runs) => runs && game.setGameOverRes(null))
  // After a sleep the last result may come when the next game runs already.
  watch(
    () =>
      isRunning.value &&
      isPlaying() &&
      !!game.gameOverRes &&
      ![0, game.gameId].some((gId) => sameId(gId, game.resultGId)),
    (isLate) => isLate && game.setGameOverRes(null),
  )

  const exitNotice = useExitNotice(goHome)

  /** An invitation into this room, which waits for its page, has become untrue, unless he is out. */
  const dropInvitation = () => {
    if (game.bolKickOut) return
    const notice = user.PushNoticeConetnt
    if (notice?.type === 2 && sameId(notice.zroom_id, game.roomId)) user.setPushNoticeConetnt(null)
  }
  watch(() => user.PushNoticeConetnt, dropInvitation)

  const open = (gId: Id, zId: Id) => {
    stopMinimisedRoom()
    if (!sameId(gId, game.gameId)) clearGame()
    if (sameId(zId, game.roomId)) showMissed = keepMissedResult(clearAllStatus)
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
    getReady(firstStatusTime)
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
    if (room.fetchesFiles) fetchFiles().catch((error) => console.warn('files are missing', error))
  })

  useSmallScreen()

  onShow(() => {
    isShown.value = true
    polls.wake()
    if (room.mutesBetweenGames && game.phase === waitingPhase) voice?.close()
    voice?.renew()
  })

  onHide(() => {
    isShown.value = false
    // A room in the bubble has no page that could wake them.
    if (!game.hangRoomBool) polls.rest()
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
      if (room.mutesBetweenGames) voice?.close()
    },
    onJoined() {
      // Not before: a reload joins nothing, it only shows the game of the address.
      setQuery({ gId: `${game.gameId}` })
      polls.start()
      if (room.rejoinsVoice) void voice?.join()
    },
    onGiveUp: (reason) => exitNotice.say(game.bolKickOut ? kickTexts[game.bolKickOut] : reason),
  })
  const kind = useOtherKind(room, { whenShown, isBetweenGames, isLeaving })

  // Whose seat was given up may still be let into the next game.
  watch(
    () => (isBetweenGames() ? 0 : game.bolKickOut),
    (kick) => kick && exitNotice.say(kickTexts[kick]),
  )

  // Before the first reply nobody knows whether a game runs.
  const swipesBack = computed(() => !!room.hasBackSwipe && canExit.value && game.phase >= 0)
  watch([isShown, swipesBack], ([shown, swipes]) => shown && setBackSwipe(swipes))
  onBackPress((from) => {
    if (from !== 'backbutton') return
    if (game.phase > waitingPhase && game.phase < noGame) return true
    if (!room.keepsSeat || (game.phase < 0 ? cameToWatch : game.bolSpectator)) return
    // His seat is kept only while somebody asks for him.
    voice?.close()
    minimise()
    return game.hangRoomBool
  })

  const minimise = () => {
    // Nobody keeps a room in which he no longer is.
    if (game.bolKickOut || leaving.isLeaving()) return
    // After this nobody is left to do it.
    if (!isReady.value) void voice?.join()
    minimiseRoom(room.askStatus)
    goHome()
  }

  /** The back arrow: during a game it only closes a player's microphone, and not in his own turn. */
  const onBack = () => {
    if (exitNotice.cutShort()) return
    if (room.arrow === 'minimise') return minimise()
    if (!voice?.hasWord.value) voice?.close()
    if (!canExit.value) return
    if (room.arrow === 'leave') return leaving.leave()
    goHome()
  }

  onUnload(() => {
    // A sleeping phone would end the voice of a room that goes on: the screen stays on for it.
    if (game.hangRoomBool) {
      polls.keepStatus()
      if (voice) keepVoice(voice, room.closeMicrophoneAfter)
      return
    }
    keepAwake(false)
    polls.stop()
    // Somebody who moves with his room to another page stays in it.
    if (room.keepsSeat) game.setLoadBool(false)
    else if (!kind.isFollowed && !leaving.isOut()) void leaveRoom(game.gameId)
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
    /** Another room of the same kind takes this one's place on the page; the player is in it. */
    moveTo({ gId, zId }: { gId: Id; zId: Id }) {
      open(gId, zId)
      setQuery({ gId: `${gId}`, zId: `${zId}` })
      void voice?.join()
    },
    refreshStatus: polls.refreshStatus,
    refreshAll: polls.refreshAll,
  }
}
