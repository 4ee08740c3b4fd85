import { ref, shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { isAccepted, type RoomListItem } from '@/records'
import { useGame } from '@/store'
import { useTapLock } from '@/utils/timers'

type Rooms = readonly RoomListItem[]

/** Shortest time for which the refresh icon turns, in ms. */
const shortestIconTurn = 1000

/** Resolves with rooms of followed players ("1") or others ("2"); undefined after a refusal. */
const fetchRooms = async (firendStatus: '1' | '2'): Promise<Rooms | undefined> => {
  const reply = await $API.game.checkFriendTolvane({ firendStatus, page: 1 })
  return isAccepted(reply) ? (reply.zroomList ?? []) : undefined
}

/** Lists of the rooms in which followed players are, and of other rooms. */
export const useRoomLists = () => {
  const game = useGame()
  const friendList = shallowRef<Rooms>([])
  const otherZoomList = shallowRef<Rooms>([])
  const playAnime = ref(false)
  const hasLoaded = ref(false)
  let listLock = false

  const { guard, lockTaps } = useTapLock()
  const order = (rooms: Rooms, mark: string) =>
    rooms.map(({ zroom_id }) => `${zroom_id}${mark}`).join('')
  // If rooms change places, ignore taps for a moment: a tap may be meant for the room that was
  // there before. Rooms that are added at the end don't move the other rooms, so taps still work.
  watch(
    () => order(friendList.value, ',') + order(otherZoomList.value, '|'),
    (now, before) => now.startsWith(before) || lockTaps(),
  )

  const getActiveList = async () => {
    const reply = await $API.game.activityList().catch(() => undefined)
    if (!isAccepted(reply)) return
    game.setActiveList(reply.activityData ?? {})
    game.setJoinUserList(reply.joinUserList ?? [])
  }

  const fetchLists = async () => {
    const friends = await fetchRooms('1')
    friendList.value = friends ?? []
    // If the server refuses the first list, don't request the second.
    if (friends) otherZoomList.value = (await fetchRooms('2')) ?? []
    hasLoaded.value = true
  }

  /**
   * Reloads the lists, unless they are already loading. If a reply is missing, resolves with false
   * and keeps the old list: an empty one would say that nobody is playing.
   */
  const roomListInit = async (withPulse = false) => {
    if (listLock) return true
    listLock = true
    playAnime.value = withPulse
    void getActiveList()
    const shown = new Promise((resolve) => setTimeout(resolve, withPulse ? shortestIconTurn : 0))
    const hasReplied = await fetchLists().then(
      () => true,
      () => false,
    )
    listLock = false
    await shown
    playAnime.value = false
    return hasReplied
  }

  return {
    friendList,
    otherZoomList,
    playAnime,
    hasLoaded,
    guard,
    lockTaps,
    getActiveList,
    roomListInit,
  }
}
