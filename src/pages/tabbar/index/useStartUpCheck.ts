import { computed, ref } from 'vue'
import { report } from '@/api'
import { navigationsEnd, networkType, onHide, onLoad, onShow, reLaunch, storage } from '@/kit'
import type { SyncStatus } from '@/records'
import { linkedRoom } from '@/room/session/roomLink'
import { checkLevitatedSphere } from '@/room/session/minimisedRoom'
import { useDelay } from '@/utils/timers'
import { useDialogue, useGame } from '@/store'
import { syncStatus } from '@/account/accountStatus'
import { loadProfile, ownProfile } from '@/account/profile'
import { useRoomBubble } from './useRoomBubble'
import type { useRoomActions } from './useRoomActions'

/** Delay before the app asks the server again where the player is, in ms. */
const retryDelay = 3000

interface Options extends Pick<ReturnType<typeof useRoomActions>, 'joinRoom' | 'searchRoom'> {
  readonly canGoGame: () => Promise<boolean>
  readonly roomListInit: () => Promise<boolean>
}

/** Whether a room can be minimised: storyteller rooms with a human storyteller, and party rooms. */
const canMinimise = ({ zroomZtype, zroomGametype }: SyncStatus) =>
  Number(zroomZtype) === 2 && [1, 4].includes(Number(zroomGametype))

/**
 * Asks the server where the player is, each time the home tab is shown. Returns the player to a
 * running game, shows the bubble of a minimised room, or opens the room of a link. Also loads the
 * lists of rooms.
 */
export const useStartUpCheck = ({ canGoGame, joinRoom, searchRoom, roomListInit }: Options) => {
  const game = useGame()
  // Check again whether the player is still in a room after the player has left it by closing its
  // bubble. This also reloads the room lists, which don't contain that room yet.
  const roomBubble = useRoomBubble(searchRoom, () => ifLogin())
  const retryTimer = useDelay()

  const isLogin = ref(false)
  const pageShow = ref(false)
  const profile = computed(ownProfile)
  const offline = ref(false)
  const needTutorial = ref(false)
  /** Whether the server didn't reply, and the app is trying again. */
  const retrying = ref(false)
  /** Whether a check may open a room. Two checks run at the start, but only one may do so. */
  let mayEnter = true
  /** Number of times that the player has left the tab. Replies from earlier visits are ignored. */
  let visit = 0

  const enterOnce = async (enter: () => Promise<unknown>) => {
    if (!mayEnter || !pageShow.value) return
    mayEnter = false
    if ((await canGoGame()) && pageShow.value) await enter()
  }

  /** Checks again later if the player stays on this tab. The new check may open a room. */
  const retryLater = () => {
    if (!pageShow.value) return
    mayEnter = true
    retryTimer.start(retryDelay, ifLogin)
  }

  const returnToGame = async (status: SyncStatus, gId: number, exiting: boolean) => {
    const { zId = '', zroomZtype: zType, zroomGametype: gameType, user } = status
    game.setgId(gId)
    game.setVideo(true)
    if (exiting) {
      // The player wants to leave: if the room can be minimised, the next check shows its bubble
      // instead of opening the room.
      game.setLoadBool(false)
      // Check again: the server refuses a request to leave that arrives after the game has begun.
      return retryLater()
    }
    if (!game.loadBool && canMinimise(status)) {
      const { portraitUrl: logo = '', nickName: title = '' } = user?.userBase ?? {}
      return roomBubble.showPlayed({ logo, title, gId, zId })
    }
    await enterOnce(async () => {
      await joinRoom({ gId, zId, zType, gameType })
      // Try again if the room didn't open: the game goes on without the player. Exception: another
      // room is minimised, and the player was just asked whether to leave it.
      if (checkLevitatedSphere({ gId, zId })) retryLater()
    })
  }

  /**
   * Opens the room of a link that the player has tapped. The link is deleted as soon as the server
   * has replied, even if the room no longer exists. Until then, later checks try again.
   */
  const enterLinked = async () => {
    const linked = linkedRoom()
    if (!(Number(linked) > 0)) return
    await enterOnce(async () => {
      await searchRoom(linked)
      if (linkedRoom() === linked) retryLater()
    })
  }

  /**
   * Asks the server where the player is, acts on the reply, and reloads the room lists. Resolves
   * with false if a reply is missing: then the check is repeated.
   */
  const check = async () => {
    const { exiting } = game
    const asked = visit
    const status = await syncStatus().catch(() => undefined)
    if (asked !== visit) return true
    if (!status) return false
    needTutorial.value = !!storage.get('needTutorial')
    if (needTutorial.value) report('首页-弹窗-新手指引-弹出')
    roomBubble.showWatched()
    if (status.gId) await returnToGame(status, status.gId, exiting)
    else {
      roomBubble.showMinimised()
      await enterLinked()
      // Check again: the player's game may begin before the request to leave arrives.
      if (game.exiting) retryLater()
    }
    return !pageShow.value || roomListInit()
  }

  const ifLogin = async () => {
    if (!storage.get('uid')) {
      if (await reLaunch('/pages/users/login/index')) return
      // The sign-in page hasn't opened, perhaps because the connection was lost. Before trying
      // again, wait for any page that the player has opened since.
      await navigationsEnd()
      return retryLater()
    }
    isLogin.value = true
    // Without a profile, check again later: pushed messages are shown only when it has loaded.
    const hasProfile = loadProfile().then(
      () => true,
      () => !!ownProfile(),
    )
    retrying.value = !(await check()) || !(await hasProfile)
    offline.value = retrying.value && (await networkType()) === 'none'
    if (retrying.value && pageShow.value) retryTimer.start(retryDelay, ifLogin)
  }

  /** Call when the player has passed the real-name check: checks again, and may now open a room. */
  const afterRealNameCheck = () => {
    if (!pageShow.value) return
    mayEnter = true
    void ifLogin()
  }

  // If nobody is signed in, only `onShow` checks: two checks would open the sign-in page twice.
  onLoad(() => {
    if (storage.get('uid')) void ifLogin()
  })
  onShow(() => {
    pageShow.value = true
    mayEnter = true
    roomBubble.hideBubble()
    useDialogue().setUpdateLock(false)
    void ifLogin()
  })
  onHide(() => {
    pageShow.value = false
    visit += 1
    retryTimer.cancel()
  })

  return {
    isLogin,
    pageShow,
    profile,
    needTutorial,
    offline,
    retrying,
    ifLogin,
    afterRealNameCheck,
  }
}
