import type { ObjectDirective } from 'vue'
import { clickSound, selectSound } from './effect'
import { useSound } from '@/store'

export interface PressAnimationOptions {
  /** Duration of the whole animation, in ms. */
  readonly duration?: number
  readonly scaleTo?: number
  readonly timingFunction?: string
}

/** Returns the press animation: an element shrinks and grows back. */
export const createAnimationSize = ({
  duration = 200,
  scaleTo = 0.95,
  timingFunction: easing = 'ease-in-out',
}: PressAnimationOptions = {}) => ({
  play: (element: Element) =>
    element.animate?.([{ scale: 1, easing }, { scale: scaleTo, easing }, { scale: 1 }], duration),
})

/** Returns a function that runs an action, unless it has run another one in the last 500 ms. */
export const noMultipleClicks = () => {
  let isFree = true
  return (action: () => unknown) => {
    if (!isFree) return
    isFree = false
    setTimeout(() => (isFree = true), 500)
    return action()
  }
}

export const playClick = () => useSound().setSoundChannelTwo([clickSound])
export const playSelect = () => useSound().setSoundChannelTwo([selectSound])

type Action = (event: MouseEvent) => unknown
type Modifier = 'still' | 'silent' | 'free' | 'stop'
export type TapDirective = ObjectDirective<HTMLElement, Action | undefined, Modifier>

export interface TapOptions {
  readonly press?: boolean
  readonly sound?: boolean
  readonly guard?: boolean
}

/**
 * Returns the directive for controls. A tapped control shrinks for a moment, makes a click sound if
 * the page has a voice channel, and runs its action. All controls of the component then ignore taps
 * for 500 ms.
 *
 *     const vTap = useTap()
 *     <button v-tap="confirm">
 *     <button v-tap.silent="() => pick(seat)">
 *
 * `still` switches the press animation off, `silent` the sound, and `free` the 500 ms. The options
 * `press`, `sound` and `guard` do the same for all controls of the component. `stop` keeps the tap
 * from the elements around.
 */
export const useTap = ({
  press = true,
  sound = true,
  guard = true,
}: TapOptions = {}): TapDirective => {
  const guarded = noMultipleClicks()
  const animation = createAnimationSize()
  const actions = new WeakMap<HTMLElement, Action | undefined>()

  return {
    created(element, { value, modifiers }) {
      actions.set(element, value)
      const tap = (event: MouseEvent) => {
        if (press && !modifiers.still) animation.play(element)
        if (sound && !modifiers.silent) playClick()
        actions.get(element)?.(event)
      }
      element.addEventListener('click', (event) => {
        if (modifiers.stop) event.stopPropagation()
        if (guard && !modifiers.free) guarded(() => tap(event))
        else tap(event)
      })
    },
    updated: (element, { value }) => void actions.set(element, value),
  }
}
