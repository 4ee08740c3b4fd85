import { showWaiting } from '@/kit'
import { useBusy } from '@/utils/useBusy'

/** A slower server gets the player told that his tap was taken. ms */
const patience = 400

/** Runs a way into a room, one at a time; `entered` follows when a room page has opened. */
export const useEntering = (entered: () => void = () => {}) =>
  useBusy(async (enter: () => Promise<boolean>) => {
    let endWaiting = () => {}
    const waiting = setTimeout(() => (endWaiting = showWaiting('正在进入房间')), patience)
    try {
      if (await enter()) entered()
    } finally {
      clearTimeout(waiting)
      endWaiting()
    }
  })
