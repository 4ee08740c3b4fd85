// The whole app, as `main.ts` starts it, and what the simulation needs beside the screen.
import '@/main'

export { navigateBack, pageStack } from '@/kit'
export { backFromCover } from '@/kit/covers'
export { tapBeside } from '@/room/frame/useFront'
export { useGame } from '@/store'
export { phaseNow } from '@/room/session/useMove'
