/*
 * Maps a task's router name to an action: a switch to a tab, a page opened with navigateTo, or a
 * room entered through `enter`. A name without a route does nothing and yields undefined.
 */
import { $API } from '@/api'
import { navigateTo, switchTab } from '@/kit'
import { useRoomEntry } from '@/room/entry/useRoomEntry'

/** Returns a function that opens the page or room where the player can do a task. */
export const useTaskRoutes = () => {
  const { enter } = useRoomEntry('activity')

  const routes: Readonly<Record<string, () => unknown>> = {
    joinRoom: () =>
      enter(async (rooms) => {
        // The server's own message for the user wins; the fixed text only fills in when `usermsg`
        // is empty.
        const reply = await $API.game.roomAction({ actionType: '' })
        return rooms.joinReply(reply, reply.error.usermsg || '房间号不正确')
      }),
    IM: () => switchTab('/pages/tabbar/chat/chat'),
    Share: () => navigateTo('/pages/affair/invitation/invitation'),
    fansList: () => navigateTo('/pages/commonly/focusOn/focusOn?id=2'),
    Recharge: () => navigateTo('/pages/affair/recharge/recharge'),
    index: () => switchTab('/pages/tabbar/index/index'),
  }

  return (router: string) => routes[router]?.()
}
