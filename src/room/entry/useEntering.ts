import { ref } from 'vue'
import { whileWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

const pendingEntries = ref(0)

/** Whether the player is entering a room, from any page. */
export const isEntering = () => pendingEntries.value > 0

/** Runs functions that enter a room, one at a time. Calls `entered` when a room page has opened. */
export const useEntering = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    pendingEntries.value += 1
    try {
      if (await whileWaiting('正在进入房间', enter())) entered()
    } finally {
      pendingEntries.value -= 1
    }
  })
