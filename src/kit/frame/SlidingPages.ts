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

/** ms */
export const slideTime = 260
const options = { duration: slideTime, easing: 'cubic-bezier(0.25, 0.8, 0.35, 1)' }

/** Calls `done` when the page has come in, or gone out. */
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
  // WebKit keeps an animation that still has a listener, and with it the page.
  sliding.addEventListener('finish', finish, { once: true })
}

/**
 * Slides pages over what lies below them and away again. Vue's `TransitionGroup` would do it too, but
 * lays out every page to find those that changed their place.
 */
export const SlidingPages = defineComponent((_, { slots }) => {
  const instance = getCurrentInstance()!
  const state = useTransitionState()
  /** Ids grow with each page that opens. */
  const hooksOf = (id: number) => ({
    onEnter: (page: Element, done: () => void) => run(page, 'normal', done),
    onLeave(page: Element, done: () => void) {
      // One that a newer page replaces stays below it until that has come in.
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
