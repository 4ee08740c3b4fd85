import { computed, ref, watch } from 'vue'
import { $API } from '@/api'
import { usePages } from '@/components/layout/usePages'
import { onHide, onShow } from '@/kit'
import type { RoomListItem } from '@/records'
import { useTapLock } from '@/utils/timers'

/** The server sets the length of its pages; a shorter one is the last. */
const fullPage = 10

const useList = (firendStatus: 1 | 2) =>
  usePages<RoomListItem>({
    idOf: ({ zroom_id }) => zroom_id,
    async load(page) {
      const { zroomList: rows } = await $API.leisure.Amuseroomlist({ page, firendStatus })
      return rows && { rows, isLast: rows.length < fullPage }
    },
  })

/**
 * The popular party rooms and those of followed players. Every show begins with the popular ones,
 * anew unless `keepsLists` held while the tab was hidden.
 */
export const useParties = (keepsLists: () => boolean) => {
  const lists = [useList(2), useList(1)]
  const tabsIndex = ref(0)
  const list = computed(() => lists[tabsIndex.value])

  const { guard, lockTaps } = useTapLock()
  // A finger may be on its way to the party that stood there. Further pages move none.
  const first = () => list.value.rows.value.slice(0, fullPage)
  watch(
    () => `${first().map(({ zroom_id }) => zroom_id)}`,
    (_, before) => before && lockTaps(),
  )

  onShow(() => {
    tabsIndex.value = 0
    void lists[0].refresh()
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
