import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import { usePages } from '@/components/layout/usePages'
import { onHide, onShow } from '@/kit'
import type { RoomListItem } from '@/records'
import { useTapLock } from '@/utils/timers'

/** Number of rooms on a full page, which the server decides. A shorter page is the last one. */
const pageSize = 10

const useList = (firendStatus: 1 | 2) =>
  usePages<RoomListItem>({
    idOf: ({ zroom_id }) => zroom_id,
    async load(page) {
      const reply = await $API.leisure.Amuseroomlist({ page, firendStatus })
      const { zroomList: rows } = reply
      return rows ? { rows, isLast: rows.length < pageSize } : reply
    },
  })

/**
 * Lists of party rooms: popular rooms, and rooms of followed players. The tab always opens with the
 * popular ones. When the tab is hidden, it clears both lists, unless `keepsLists` returns true.
 */
export const useParties = (keepsLists: () => boolean) => {
  const lists = [useList(2), useList(1)]
  const tabsIndex = ref(0)
  const list = computed(() => lists[tabsIndex.value])

  const { guard, lockTaps } = useTapLock()
  // If parties change places, ignore taps for a moment: a tap may be meant for another party.
  // Compare only the first page: parties on later pages are added below it.
  const first = () => list.value.rows.value.slice(0, pageSize)
  watch(
    () => `${first().map(({ zroom_id }) => zroom_id)}`,
    (_, before) => before && lockTaps(),
  )

  onShow(() => {
    tabsIndex.value = 0
    void lists[0].reloadLast()
  })
  onHide(() => {
    if (!keepsLists()) lists.forEach((list) => list.clear())
  })

  return {
    tabsIndex,
    list,
    guard,
    select(index: number) {
      tabsIndex.value = index
      void lists[index].reload()
    },
  }
}
