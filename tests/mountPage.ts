/*
 * Puts a component on the app's page stack and calls its page hooks, so that tests can cover,
 * uncover and close it. Changes to the stack go through `putOnTop`, which also tells covered pages
 * that they are hidden.
 */
import { createPinia, getActivePinia, setActivePinia } from 'pinia'
import { onTestFinished } from 'vitest'
import { type Component, createApp } from 'vue'
import { callHooks, hooksOf, pageKey } from '@/kit/pageHooks'
import { type OpenPage, stack } from '@/kit/stack'
import type { Query } from '@/kit/url'

let lastId = 0
const newPage = (component: Component, query: Query = {}): OpenPage => ({
  id: ++lastId,
  url: '/page',
  spec: { path: 'page', load: async () => ({ default: component }) },
  query,
  component,
  title: '',
  backSwipe: true,
  isMounted: true,
})

const hideCoveredPages = () => {
  for (const page of stack.slice(0, -1)) {
    // A page that stays covered gets "hide" only once, until it is shown again.
    if (!hooksOf(page).shown) continue
    hooksOf(page).shown = false
    callHooks(page, 'hide')
  }
}

/**
 * Opens a component as a page of the app, with the real page hooks, and closes it after the test.
 * `host` contains the page. `hide` covers it with another page, and `show` uncovers it.
 */
export const mountPage = (component: Component, props: object = {}, query?: Query) => {
  const pinia = getActivePinia()
  if (!pinia) setActivePinia(createPinia())
  const frame =
    document.querySelector('#frame') ?? document.body.appendChild(document.createElement('div'))
  frame.id = 'frame'
  const host = frame.appendChild(document.createElement('div'))

  const page = newPage(component, query)
  const cover = newPage({ render: () => null })
  const putOnTop = (...pages: readonly OpenPage[]) => {
    // Takes out both pages first, so none is listed twice, and a call without pages removes both.
    const others = stack.filter((other) => other !== page && other !== cover)
    stack.splice(0, stack.length, ...others, ...pages)
    hideCoveredPages()
  }
  const show = () => {
    putOnTop(page)
    hooksOf(page).shown = true
    callHooks(page, 'show')
  }

  const app = createApp(component, { ...props })
    .provide(pageKey, page)
    .use(getActivePinia()!)
  let isOpen = true
  const close = () => {
    // A test may close the page itself: the call at its end then does nothing.
    if (!isOpen) return
    isOpen = false
    callHooks(page, 'unload')
    putOnTop()
    app.unmount()
    host.remove()
  }
  onTestFinished(() => {
    close()
    setActivePinia(pinia)
  })

  // The page is on the stack before its setup runs, but "show" follows mounting, so hooks
  // registered during setup are called too.
  putOnTop(page)
  app.mount(host)
  show()
  return { host, show, hide: () => putOnTop(page, cover), close }
}
