import { lazy } from '../lazy'

/** Many pages show one, but none of them waits for it. */
export const SvgaView = lazy(() => import('./SvgaView.vue'))
