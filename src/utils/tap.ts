import type { ObjectDirective } from 'vue'
import { clickSound, selectSound } from './effect'
import { useSound } from '@/store'

export interface AnimationSize {
  /** ms */
  readonly duration?: number
  readonly scaleTo?: number
  readonly timingFunction?: string
}

/** The press animation: an element shrinks and grows back. */
export const createAnimationSize = ({
  duration = 200,
  scaleTo = 0.95,
  timingFunction: easing = 'ease-in-out',
}: AnimationSize = {}) => ({
  play: (element: Element) =>
    element.animate?.([{ scale: 1, easing }, { scale: scaleTo, easing }, { scale: 1 }], duration),
})

/** Runs an action unless this guard let another one through less than 500 ms ago. */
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
 * What every control does when it is tapped: it shrinks for a moment, clicks, and drops the taps
 * that follow within 500 ms, also those on other controls of the same component.
 *
 *     const vTap = useTap()
 *     <button v-tap="confirm">
 *     <button v-tap.silent="() => pick(seat)">
 *
 * `still` leaves out the press animation, `silent` the sound, `free` the guard; the options do so
 * for the whole component. `stop` keeps the tap from the elements around.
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
