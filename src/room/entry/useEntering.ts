import { whileWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

/** Runs a way into a room, one at a time; `entered` follows when a room page has opened. */
export const useEntering = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    if (await whileWaiting('正在进入房间', enter())) entered()
  })
