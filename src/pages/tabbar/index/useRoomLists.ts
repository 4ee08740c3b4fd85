import { ref, shallowRef, watch } from 'vue'
import { $API } from '@/api'
import { isAccepted, type RoomListItem } from '@/records'
import { useGame } from '@/store'
import { useTapLock } from '@/utils/timers'

type Rooms = readonly RoomListItem[]

/** The refresh control pulses at least this long. */
const shortestPulse = 1000

/** Gives nothing when the server refused, and rejects without an answer. */
const fetchRooms = async (firendStatus: '1' | '2'): Promise<Rooms | undefined> => {
  const reply = await $API.game.checkFriendTolvane({ firendStatus, page: 1 })
  return isAccepted(reply) ? (reply.zroomList ?? []) : undefined
}

/** The rooms in which friends play, and the others. */
export const useRoomLists = () => {
  const game = useGame()
  const friendList = shallowRef<Rooms>([])
  const otherZoomList = shallowRef<Rooms>([])
  const playAnime = ref(false)
  /** False until the lists came for the first time. */
  const hasLoaded = ref(false)
  let listLock = false

  const { guard, lockTaps } = useTapLock()
  const order = (rooms: Rooms, mark: string) =>
    rooms.map(({ zroom_id }) => `${zroom_id}${mark}`).join('')
  // A finger may be on its way to the room that stood there. Those that come below move none.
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
    // A server that refuses the first list is not asked for the second.
    if (friends) otherZoomList.value = (await fetchRooms('2')) ?? []
    hasLoaded.value = true
  }

  /** False without an answer: the lists stay, since empty ones would say that nobody plays. */
  const roomListInit = async (withPulse = false) => {
    if (listLock) return true
    listLock = true
    playAnime.value = withPulse
    void getActiveList()
    const shown = new Promise((resolve) => setTimeout(resolve, withPulse ? shortestPulse : 0))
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
