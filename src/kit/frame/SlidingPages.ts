import {
  defineComponent,
  getCurrentInstance,
  getTransitionRawChildren,
  resolveTransitionHooks,
  setTransitionHooks,
  useTransitionState,
} from 'vue'
import { top } from '../stack'

const slide = [{ transform: 'translateX(100%)' }, { transform: 'none' }]

/** Duration of the slide, in ms. */
export const slideTime = 260
const options = { duration: slideTime, easing: 'cubic-bezier(0.25, 0.8, 0.35, 1)' }

/** Slides a page in, or out with "reverse", and then calls `done`. */
const run = (page: Element, direction: 'normal' | 'reverse', done: () => void) => {
  const isStill =
    !page.matches('.pushed') ||
    document.getElementById('splash') ||
    matchMedia('(prefers-reduced-motion: reduce)').matches
  if (isStill) return done()
  const sliding = page.animate(slide, { ...options, direction, fill: 'both' })
  const finish = () => {
    done()
    sliding.cancel()
  }
  // Remove the listener after use: while an animation has one, WebKit keeps it and its page in
  // memory.
  sliding.addEventListener('finish', finish, { once: true })
}

/**
 * Slides pages in from the right, and out again. Vue's `TransitionGroup` would be slower: it
 * measures all pages to find those that have moved.
 */
export const SlidingPages = defineComponent((_, { slots }) => {
  const instance = getCurrentInstance()!
  const state = useTransitionState()
  /** Returns the hooks that slide a page in and out. Newer pages have a higher `id`. */
  const hooksOf = (id: number) => ({
    onEnter: (page: Element, done: () => void) => run(page, 'normal', done),
    onLeave(page: Element, done: () => void) {
      // A page that is replaced by a newer one stays below it until the newer one has slid in.
      const isReplaced = !!top.value && top.value.id > id
      page.classList.add(isReplaced ? 'replaced' : 'leaving')
      if (isReplaced) return void setTimeout(done, slideTime + 40)
      run(page, 'reverse', done)
    },
  })
  return () => {
    const pages = getTransitionRawChildren(slots.default?.() ?? [])
    for (const page of pages) {
      const hooks = hooksOf(Number(page.key))
      setTransitionHooks(page, resolveTransitionHooks(page, hooks, state, instance))
    }
    return pages
  }
})
