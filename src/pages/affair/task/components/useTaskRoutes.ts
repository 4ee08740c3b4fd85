import { useTemplateRef } from 'vue'
import { $API } from '@/api'
import type CheckoutTip from '@/components/gate/CheckoutTip.vue'
import { navigateTo, switchTab, toast } from '@/kit'
import { ApiErrno } from '@/records'
import { enterRoom } from '@/room/entry/enterRoom'
import { useEntryGate } from '@/room/entry/entryGate'
import { useEntering } from '@/room/entry/useEntering'

type Id = number | string

/** Where a task is done. The page places the gate's pop-ups and `CheckoutTip` as `checkout`. */
export const useTaskRoutes = () => {
  const checkout = useTemplateRef<InstanceType<typeof CheckoutTip>>('checkout')
  const { realnameShow, canGoGame } = useEntryGate()
  const { run: enter } = useEntering()
  const ways = () => enterRoom('activity', (zId) => checkout.value?.open(zId))

  /** The server finds a room that waits for players. */
  const quickGame = () =>
    enter(async () => {
      if (!canGoGame()) return false
      const { error, zroom } = await $API.game.roomAction({ actionType: 'fast' })
      if (error.errno === ApiErrno.ok && zroom) return ways().joinRoom(zroom)
      toast(error.usermsg || '房间号不正确')
      return false
    })

  const routes: Readonly<Record<string, () => unknown>> = {
    joinRoom: quickGame,
    IM: () => switchTab('/pages/tabbar/chat/chat'),
    Share: () => navigateTo('/pages/affair/invitation/invitation'),
    fansList: () => navigateTo('/pages/commonly/focusOn/focusOn?id=2'),
    Recharge: () => navigateTo('/pages/affair/recharge/recharge'),
    index: () => switchTab('/pages/tabbar/index/index'),
  }

  return {
    realnameShow,
    go: (router: string) => routes[router]?.(),
    /** Goes on into the room for which another one was left. */
    enterByNumber: (zId: Id) => enter(() => ways().searchRoom(zId)),
  }
}
