import { computed, markRaw, nextTick, reactive, shallowReactive, shallowRef } from 'vue'
import { runBackHandler } from './backHandlers'
import { toast } from './dialogs'
import { idle } from './idle'
import { importOrReload } from './lazy'
import { type BackFrom, hooksOf, callHooks } from './pageHooks'
import { inForeground, type OpenPage, type PageSpec, stack, type TabSpec, top } from './stack'
import { parseUrl } from './url'

const specs = new Map<string, PageSpec>()
const tabSpecs = shallowRef<readonly TabSpec[]>([])
const keptTabs = shallowReactive(new Map<string, OpenPage>())
const badges = reactive<Record<number, { text: string; dot: boolean }>>({})
const appHooks = { show: new Set<() => void>(), hide: new Set<() => void>() }
let lastId = 0

/** State that the frame's components show. */
export const pagesView = {
  stack,
  top,
  tabs: tabSpecs,
  badges,
  /** All pages that exist, including tabs in the background. */
  alive: computed(() => [...new Set([...keptTabs.values(), ...stack])]),
  isTab: (page: OpenPage | undefined) => !!page && isTab(page.spec.path),
}

const isTab = (path: string) => tabSpecs.value.some((tab) => tab.path === path)

/**
 * Calls the hide hooks of pages that were covered, then mounts the top page and calls its show
 * hooks. While the app is in the background, no page counts as shown.
 */
const showTopPage = async () => {
  for (const page of pagesView.alive.value) {
    if (!hooksOf(page).shown || (inForeground.value && page === top.value)) continue
    hooksOf(page).shown = false
    callHooks(page, 'hide')
  }
  const page = top.value
  if (!page) return
  page.isMounted = true
  await nextTick()
  if (!inForeground.value || page !== top.value || hooksOf(page).shown) return
  hooksOf(page).shown = true
  callHooks(page, 'show')
}

/** Time that a page's code may take to load if another navigation is waiting, in ms. */
const queuedCodeTimeout = 1000
const queuedTimeoutStarters = new Set<() => void>()
/** Number of navigations that wait for the current one. */
let queued = 0

const loadCode = async (spec: PageSpec, url: string) => {
  const start = Date.now()
  let startTimeout = () => {}
  const timeout = new Promise<undefined>((resolve) => {
    startTimeout = () =>
      setTimeout(() => resolve(undefined), start + queuedCodeTimeout - Date.now())
  })
  queuedTimeoutStarters.add(startTimeout)
  if (queued) startTimeout()
  try {
    const loading = importOrReload(spec.load, () => (queued ? undefined : url))
    const code = await Promise.race([loading, timeout])
    if (code) return code
  } catch (error) {
    toast('网络状况不佳，请检查后重试')
    throw error
  } finally {
    queuedTimeoutStarters.delete(startTimeout)
  }
  throw new Error('the player went elsewhere')
}

const createPage = async (url: string, tab: boolean): Promise<OpenPage> => {
  const { path, query } = parseUrl(url)
  const spec = specs.get(path)
  if (!spec) throw new Error('no such page')
  if (isTab(path) !== tab) throw new Error(tab ? 'not a tab page' : 'tab pages open by switchTab')
  const { default: component } = await loadCode(spec, url)
  return shallowReactive<OpenPage>({
    id: ++lastId,
    url,
    spec,
    query,
    component: markRaw(component),
    title: spec.title ?? '',
    backSwipe: true,
    isMounted: false,
  })
}

const unload = (pages: readonly OpenPage[]) => {
  for (const page of [...pages].reverse()) callHooks(page, 'unload')
}

const showTab = async (url: string) => {
  const { path } = parseUrl(url)
  const page = keptTabs.get(path) ?? (await createPage(url, true))
  const leaving = stack.filter((other) => !isTab(other.spec.path))
  unload(leaving)
  keptTabs.set(path, page)
  stack.splice(0, stack.length, page)
}

// Navigations run one after the other, so that no page opens while the stack is changing.
let lastNavigation: Promise<unknown> = Promise.resolve()

const navigation = (step: () => Promise<void> | void): Promise<boolean> => {
  queuedTimeoutStarters.forEach((startTimeout) => startTimeout())
  queued += 1
  const done = lastNavigation.then(async () => {
    queued -= 1
    try {
      await step()
      await showTopPage()
      return true
    } catch (error) {
      console.error('a navigation failed', error instanceof Error ? error.message : error)
      return false
    }
  })
  lastNavigation = done
  return done
}

/** Resolves when all navigations that were requested until now have ended. */
export const navigationsEnd = () => lastNavigation

/**
 * Opens a page above the others. Resolves with false if that fails. Does nothing if the page is
 * already on top, e.g. after a double tap on a link.
 */
export const navigateTo = (url: string) =>
  navigation(async () => {
    if (top.value?.url !== url) stack.push(await createPage(url, false))
  })

/** Replaces the top page. A tab is only hidden, not closed. */
export const redirectTo = (url: string) =>
  navigation(async () => {
    const page = await createPage(url, false)
    const old = stack.at(-1)
    if (old && !isTab(old.spec.path)) unload([old])
    stack.splice(old ? -1 : 0, 1, page)
  })

/** Closes all pages, including tabs, and opens the page at `url`. */
export const reLaunch = (url: string) =>
  navigation(async () => {
    const page = await createPage(url, isTab(parseUrl(url).path))
    unload(pagesView.alive.value)
    keptTabs.clear()
    if (isTab(page.spec.path)) keptTabs.set(page.spec.path, page)
    stack.splice(0, stack.length, page)
  })

export const switchTab = (url: string) => navigation(() => showTab(url))

export const navigateBack = (delta = 1) =>
  navigation(() => {
    const leaving = stack.slice(Math.max(1, stack.length - delta))
    if (!leaving.length) throw new Error('no page to go back to')
    unload(leaving)
    stack.splice(stack.length - leaving.length)
  })

/** Returns the routes of the open pages, the bottom one first. */
export const pageStack = (): string[] => stack.map((page) => page.spec.path)

/**
 * Returns the part of a page's URL that browsers may show and links may contain. For a page with
 * `secretQuery`, that is the URL without its query.
 */
export const withoutSecretQuery = (url: string): string =>
  specs.get(parseUrl(url).path)?.secretQuery ? url.split('?')[0] : url

/** Loads a page's code before the page is needed. */
export const preloadPage = (url: string): void => {
  specs
    .get(parseUrl(url).path)
    ?.load()
    .catch(() => {})
}

/** Handles going back by key, gesture or title bar. Returns false if nothing is left to close. */
export const pressBack = (from: BackFrom): boolean => {
  if (runBackHandler()) return true
  const page = top.value
  if (!page) return false
  for (const handler of hooksOf(page).back) if (handler(from) === true) return true
  if (stack.length < 2) return false
  void navigateBack()
  return true
}

export const tapTitleButton = (index: number) => {
  if (top.value) callHooks(top.value, 'titleButton', index)
}

export const onAppShow = (hook: () => void) => void appHooks.show.add(hook)
export const onAppHide = (hook: () => void) => void appHooks.hide.add(hook)

/** Call when the app comes to the foreground or goes to the background. */
export const setForeground = async (visible: boolean) => {
  if (visible === inForeground.value) return
  inForeground.value = visible
  if (visible) appHooks.show.forEach((hook) => hook())
  await showTopPage()
  if (!visible) appHooks.hide.forEach((hook) => hook())
}

export const setTitle = (title: string) => {
  if (top.value) top.value.title = title
}
export const setBackSwipe = (on: boolean) => {
  if (top.value) top.value.backSwipe = on
}

const badge = (index: number) => (badges[index] ??= { text: '', dot: false })
export const setTabBadge = (index: number, text: string) => void (badge(index).text = text)
export const setTabRedDot = (index: number, on: boolean) => void (badge(index).dot = on)

/** Loads the code of all pages, one by one while the browser is idle, so that they open at once. */
export const preloadAllPages = async () => {
  for (const { load } of specs.values()) {
    await idle()
    await load().catch(() => {})
  }
}

export const registerPages = (pages: readonly PageSpec[], tabs: readonly TabSpec[]) => {
  for (const page of pages) specs.set(page.path, page)
  tabSpecs.value = tabs
}

/**
 * Opens the page of a link in place of the open pages, or the first tab if there is no such page.
 * If the page isn't a tab, the first tab is put below it. If that tab wasn't open before, it is
 * mounted only when the player goes back to it.
 */
export const openLink = async (url: string) => {
  const home = tabSpecs.value[0].path
  const { path } = parseUrl(url)
  if (isTab(path)) return switchTab(url)
  if (!specs.has(path)) return switchTab(home)
  const opened = await navigation(async () => {
    const [bottom, page] = await Promise.all([
      keptTabs.get(home) ?? createPage(home, true),
      createPage(url, false),
    ])
    unload(stack.filter((other) => !isTab(other.spec.path)))
    keptTabs.set(home, bottom)
    stack.splice(0, stack.length, bottom, page)
  })
  // If the page didn't open, stay on the current page. If there is none, open the first tab.
  return opened || stack.length > 0 || switchTab(home)
}
