import { ref } from 'vue'
import { whileWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

const pendingEntryCount = ref(0)

/** Whether the player is entering a room, from any page. */
export const isEntering = () => pendingEntryCount.value > 0

/**
 * Returns `run`, which runs a function that enters a room, and ignores further calls until that
 * function has ended. Calls `entered` when the player has entered a room.
 */
export const useEntryLock = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    pendingEntryCount.value += 1
    try {
      if (await whileWaiting('正在进入房间', enter())) entered()
    } finally {
      pendingEntryCount.value -= 1
    }
  })
