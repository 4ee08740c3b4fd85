// The whole app, as `main.ts` starts it, and functions that the simulation calls directly.
import '@/main'

export { navigateBack, pageStack } from '@/kit'
export { runBackHandler } from '@/kit/backHandlers'
export { handleTapOutside } from '@/room/frame/usePanelStack'
export { useGame } from '@/store'
export { phaseKey } from '@/room/session/useMove'
