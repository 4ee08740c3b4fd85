import {
  type InjectionKey,
  type MaybeRefOrGetter,
  computed,
  hasInjectionContext,
  inject,
  onBeforeMount,
  onBeforeUnmount,
  onErrorCaptured,
  onMounted,
  toValue,
  watch,
} from 'vue'
import { addBackHandler } from './backHandlers'
import { inForeground, type OpenPage, top } from './stack'
import { type Query, parseUrl, withQuery } from './url'

type PageEvent = 'show' | 'hide' | 'unload' | 'titleButton'
export type BackFrom = 'backbutton' | 'navigateBack'
type BackHandler = (from: BackFrom) => boolean | void

interface PageHooks {
  readonly on: Record<PageEvent, Set<(value: number) => void>>
  readonly back: Set<BackHandler>
  readonly isOnTop: () => boolean
  shown: boolean
}

/** Key by which components find the page that they belong to. */
export const pageKey: InjectionKey<OpenPage> = Symbol('page')

const hooksByPage = new WeakMap<OpenPage, PageHooks>()

/** Returns the hooks that a page's components have registered. */
export const hooksOf = (page: OpenPage): PageHooks => {
  let found = hooksByPage.get(page)
  if (!found) {
    found = {
      on: { show: new Set(), hide: new Set(), unload: new Set(), titleButton: new Set() },
      back: new Set(),
      isOnTop: () => page === top.value,
      shown: false,
    }
    hooksByPage.set(page, found)
  }
  return found
}

export const callHooks = (page: OpenPage, event: PageEvent, value = 0) => {
  for (const hook of [...hooksOf(page).on[event]]) {
    try {
      hook(value)
    } catch (error) {
      console.error(`a page's ${event} hook failed`, error)
    }
  }
}

const usePage = () => {
  const page = inject(pageKey)
  if (!page) throw new Error('page hooks must be called in the setup of a page or its components')
  return page
}

const register = <T>(hooks: Set<T>, hook: T) => {
  hooks.add(hook)
  onBeforeUnmount(() => hooks.delete(hook))
}

/** Calls `hook` after the component's setup, before the page is first drawn. */
export const onLoad = (hook: (query: Query) => void) => {
  const page = usePage()
  onBeforeMount(() => hook(page.query))
}
/** Calls `hook` when the page is shown, or when the component is added to a page that is shown. */
export const onShow = (hook: () => void) => {
  const page = hooksOf(usePage())
  register(page.on.show, hook)
  onMounted(() => page.shown && hook())
}
export const onHide = (hook: () => void) => register(hooksOf(usePage()).on.hide, hook)
export const onUnload = (hook: () => void) => register(hooksOf(usePage()).on.unload, hook)
export const onTitleButton = (hook: (index: number) => void) =>
  register(hooksOf(usePage()).on.titleButton, hook)
/** Calls `hook` when `pressBack` would leave the page. If it returns true, the page stays open. */
export const onBackPress = (hook: BackHandler) => register(hooksOf(usePage()).back, hook)

const useOptionalPage = () => (hasInjectionContext() ? inject(pageKey, undefined) : undefined)

/** While `isOpen` is true, going back calls `close` instead of leaving the component's page. */
export const closeOnBack = (isOpen: MaybeRefOrGetter<boolean>, close: () => void) => {
  const page = useOptionalPage()
  // Don't add the handler again while the value stays the same: it would become the newest, and
  // going back would close this panel before a panel that opened later.
  watch(
    () => toValue(isOpen),
    (open, _, onCleanup) => open && onCleanup(addBackHandler(close, page)),
    { immediate: true },
  )
}

/**
 * Calls `close` if the content of a pop-up throws an error, e.g. while rendering: otherwise, the
 * overlay could stay and block all taps. Errors in event handlers don't count, because the content
 * is still there.
 */
export const closeOnError = (close: () => void) =>
  onErrorCaptured((_error, _component, where) => {
    if (!/event handler|#runtime-[56]$/.test(where)) close()
  })

const always = (): boolean => true

/**
 * Returns a function that returns whether the component's page is on top, so that late replies open
 * nothing. Outside of pages, it always returns true. All components of a page get the same
 * function, so it also identifies the page.
 */
export const useIsOnTop = () => {
  const page = useOptionalPage()
  return page ? hooksOf(page).isOnTop : always
}

/** Whether the player sees the component's page, not another page or app. */
export const useShown = () => {
  const isOnTop = useIsOnTop()
  return computed(() => inForeground.value && isOnTop())
}

/**
 * Returns a function that runs a callback at once if the page is visible and `isFree` returns true,
 * or else as soon as that is the case. A newer callback replaces one that is waiting.
 */
export const useWhenShown = (isFree = always) => {
  const isShown = useShown()
  const isDue = computed(() => isShown.value && isFree())
  let waiting: (() => void) | undefined
  watch(isDue, (due) => {
    if (!due) return
    const step = waiting
    waiting = undefined
    step?.()
  })
  return (step: () => void) => {
    if (isDue.value) {
      waiting = undefined
      step()
    } else waiting = step
  }
}

/** Returns a function that changes the query in the page's URL, e.g. for the next reload. */
export const useSetPageQuery = () => {
  const page = usePage()
  return (changes: Query) => {
    const { query } = parseUrl(page.url)
    page.url = withQuery(`/${page.spec.path}`, { ...query, ...changes })
  }
}
