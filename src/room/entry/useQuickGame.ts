import { useTemplateRef } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { type Id, isAccepted, type Zroom } from '@/records'
import { enterRoom } from './enterRoom'
import { useEntryGate } from './entryGate'
import { useEntering } from './useEntering'

interface Options {
  readonly params: Parameters<typeof $API.game.roomAction>[0]
  /** What is said when the server has no words for its refusal. */
  readonly refusal: string
  /** Kinds of rooms that aren't entered from here. */
  readonly isClosed?: (room: Zroom) => boolean
}

/**
 * Takes a player from an activity into a room that waits for players. The page places the gate's
 * pop-ups, and `CheckoutTip` as `checkout`.
 */
export const useQuickGame = ({ params, refusal, isClosed = () => false }: Options) => {
  const checkout = useTemplateRef<{ open(zId: Id): void }>('checkout')
  const { realnameShow, canGoGame } = useEntryGate()
  const { run: enter } = useEntering()
  const ways = () => enterRoom('activity', (zId) => checkout.value?.open(zId))

  return {
    realnameShow,
    quickGame: () =>
      enter(async () => {
        if (!(await canGoGame())) return false
        const { error, zroom } = await $API.game.roomAction({ ...params })
        if (isAccepted({ error }) && zroom && !isClosed(zroom)) return ways().joinRoom(zroom)
        toast(zroom ? '暂无房间类型' : error.usermsg || refusal)
        return false
      }),
    /** Goes on into the room for which another one was left. */
    enterByNumber: (zId: Id) => enter(() => ways().searchRoom(zId)),
  }
}
