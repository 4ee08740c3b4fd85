import { ref } from 'vue'
import { whileWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

const pendingEntries = ref(0)

/** The player is on his way into a room, from whatever page. */
export const isEntering = () => pendingEntries.value > 0

/** Runs a way into a room, one at a time; `entered` follows when a room page has opened. */
export const useEntering = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    pendingEntries.value += 1
    try {
      if (await whileWaiting('正在进入房间', enter())) entered()
    } finally {
      pendingEntries.value -= 1
    }
  })
