import { lazy } from '../lazy'

/** Loaded separately: many pages show an animation, but none has to wait for it. */
export const SvgaView = lazy(() => import('./SvgaView.vue'))
