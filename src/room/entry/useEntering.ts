import { ref } from 'vue'
import { whileWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

const pendingEntryCount = ref(0)

/** Whether the player is entering a room, from any page. */
export const isEntering = () => pendingEntryCount.value > 0

/** Runs functions that enter a room, one at a time. Calls `entered` when a room page has opened. */
export const useEntering = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    pendingEntryCount.value += 1
    try {
      if (await whileWaiting('正在进入房间', enter())) entered()
    } finally {
      pendingEntryCount.value -= 1
    }
  })
