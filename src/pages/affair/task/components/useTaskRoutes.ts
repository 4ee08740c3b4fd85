import { navigateTo, switchTab } from '@/kit'
import { useQuickGame } from '@/room/entry/useQuickGame'

/** Where a task is done. The page places what `useQuickGame` asks for. */
export const useTaskRoutes = () => {
  const { quickGame, ...game } = useQuickGame({
    params: { actionType: '' },
    refusal: '房间号不正确',
  })

  const routes: Readonly<Record<string, () => unknown>> = {
    joinRoom: quickGame,
    IM: () => switchTab('/pages/tabbar/chat/chat'),
    Share: () => navigateTo('/pages/affair/invitation/invitation'),
    fansList: () => navigateTo('/pages/commonly/focusOn/focusOn?id=2'),
    Recharge: () => navigateTo('/pages/affair/recharge/recharge'),
    index: () => switchTab('/pages/tabbar/index/index'),
  }

  return { ...game, go: (router: string) => routes[router]?.() }
}
