import { computed, ref } from 'vue'
import { report } from '@/api'
import { navigationsEnd, networkType, onHide, onLoad, onShow, reLaunch, storage } from '@/kit'
import type { SyncStatus } from '@/records'
import { linkedRoom } from '@/room/entry/roomLink'
import { checkLevitatedSphere } from '@/room/session/minimisedRoom'
import { useDelay } from '@/utils/timers'
import { useDialogue, useGame } from '@/store'
import { syncStatus } from '@/account/accountStatus'
import { loadProfile, ownProfile } from '@/account/profile'
import { useRoomBubble } from './useRoomBubble'
import type { useRoomActions } from './useRoomActions'

/** Without an answer the server is asked again after this time. */
const retryDelay = 3000

interface Options extends Pick<ReturnType<typeof useRoomActions>, 'joinRoom' | 'searchRoom'> {
  readonly canGoGame: () => Promise<boolean>
  readonly roomListInit: () => Promise<boolean>
}

/** Rooms that go on without their page: storyteller rooms with a human storyteller and parties. */
const canMinimise = ({ zroomZtype, zroomGametype }: SyncStatus) =>
  Number(zroomZtype) === 2 && [1, 4].includes(Number(zroomGametype))

/**
 * Every show of the home tab asks where the player is: it brings him back into a running game,
 * shows the bubble of a minimised room, or opens the room of a link and fetches the lists.
 */
export const useStartUpCheck = ({ canGoGame, joinRoom, searchRoom, roomListInit }: Options) => {
  const game = useGame()
  // The lists lack the room in which he sat; and he may sit there still, whatever its server answered.
  const roomBubble = useRoomBubble(searchRoom, () => ifLogin())
  const retryTimer = useDelay()

  const isLogin = ref(false)
  const pageShow = ref(false)
  const profile = computed(ownProfile)
  const offline = ref(false)
  const needTutorial = ref(false)
  /** The server gave no answer and is asked again. */
  const retrying = ref(false)
  /** Two checks run when the tab appears for the first time: only one may open a room. */
  let mayEnter = true
  /** Grows whenever the player leaves the tab: an older answer tells where he was, not where he is. */
  let visit = 0

  const enterOnce = async (enter: () => Promise<unknown>) => {
    if (!mayEnter || !pageShow.value) return
    mayEnter = false
    if ((await canGoGame()) && pageShow.value) await enter()
  }

  /** What brought the player nowhere is done again, as long as he waits here. */
  const retryLater = () => {
    if (!pageShow.value) return
    mayEnter = true
    retryTimer.start(retryDelay, ifLogin)
  }

  const resume = async (status: SyncStatus, gId: number, exiting: boolean) => {
    const { zId = '', zroomZtype: zType, zroomGametype: gameType, user } = status
    game.setgId(gId)
    game.setVideo(true)
    if (exiting) {
      // A room that he left in vain is minimised: he is not pulled back into it.
      game.setLoadBool(false)
      // The game may have begun before he left: then the server refuses to let him go.
      return retryLater()
    }
    if (!game.loadBool && canMinimise(status)) {
      const { portraitUrl: logo = '', nickName: title = '' } = user?.userBase ?? {}
      return roomBubble.showPlayed({ logo, title, gId, zId })
    }
    await enterOnce(async () => {
      await joinRoom({ gId, zId, zType, gameType })
      // His game goes on without him, unless it is for him to leave another room.
      if (checkLevitatedSphere({ gId, zId })) retryLater()
    })
  }

  /**
   * The server's answer uses a link up: one to a room that is gone must not come back at every show.
   * Until then it waits, also for a player who still has to pass the entry gate.
   */
  const enterLinked = async () => {
    const linked = linkedRoom()
    if (!(Number(linked) > 0)) return
    await enterOnce(async () => {
      await searchRoom(linked)
      if (linkedRoom() === linked) retryLater()
    })
  }

  /** False when the server did not tell all that the page shows. */
  const check = async () => {
    const { exiting } = game
    const asked = visit
    const status = await syncStatus().catch(() => undefined)
    if (asked !== visit) return true
    if (!status) return false
    needTutorial.value = !!storage.get('needTutorial')
    if (needTutorial.value) report('首页-弹窗-新手指引-弹出')
    roomBubble.showWatched()
    if (status.gId) await resume(status, status.gId, exiting)
    else {
      roomBubble.showMinimised()
      await enterLinked()
      // His game may begin before the server hears that he leaves.
      if (game.exiting) retryLater()
    }
    return !pageShow.value || roomListInit()
  }

  const ifLogin = async () => {
    if (!storage.get('uid')) {
      if (await reLaunch('/pages/users/login/index')) return
      // The line may have gone before the page's code came. What he has tapped since then comes first.
      await navigationsEnd()
      return retryLater()
    }
    isLogin.value = true
    // Nothing that is pushed shows without it.
    const hasProfile = loadProfile().then(
      () => true,
      () => !!ownProfile(),
    )
    retrying.value = !(await check()) || !(await hasProfile)
    offline.value = retrying.value && (await networkType()) === 'none'
    if (retrying.value && pageShow.value) retryTimer.start(retryDelay, ifLogin)
  }

  /** Goes on with what waited until the player had passed the real-name check. */
  const passed = () => {
    if (!pageShow.value) return
    mayEnter = true
    void ifLogin()
  }

  // Without an account only the show answers: two sign-in pages would replace each other.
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

  return { isLogin, pageShow, profile, needTutorial, offline, retrying, ifLogin, passed }
}
