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

/** Tells a page's components whose they are. */
export const pageKey: InjectionKey<OpenPage> = Symbol('page')

const hooksByPage = new WeakMap<OpenPage, PageHooks>()

/** What the components of a page want to be told. */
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
      console.error(`a page's ${event} step failed`, error)
    }
  }
}

const usePage = () => {
  const page = inject(pageKey)
  if (!page) throw new Error('page hooks belong into the setup of a page or its components')
  return page
}

const register = <T>(hooks: Set<T>, hook: T) => {
  hooks.add(hook)
  onBeforeUnmount(() => hooks.delete(hook))
}

/** Runs once the whole setup is done and before the page is drawn for the first time. */
export const onLoad = (hook: (query: Query) => void) => {
  const page = usePage()
  onBeforeMount(() => hook(page.query))
}
/** A part of a page that comes later than the page itself is shown when it is there. */
export const onShow = (hook: () => void) => {
  const page = hooksOf(usePage())
  register(page.on.show, hook)
  onMounted(() => page.shown && hook())
}
export const onHide = (hook: () => void) => register(hooksOf(usePage()).on.hide, hook)
export const onUnload = (hook: () => void) => register(hooksOf(usePage()).on.unload, hook)
export const onTitleButton = (hook: (index: number) => void) =>
  register(hooksOf(usePage()).on.titleButton, hook)
/** Returning true keeps the page open. */
export const onBackPress = (hook: BackHandler) => register(hooksOf(usePage()).back, hook)

const useOptionalPage = () => (hasInjectionContext() ? inject(pageKey, undefined) : undefined)

/** The back key closes what is open over the component's page before it leaves the page. */
export const closeOnBack = (isOpen: MaybeRefOrGetter<boolean>, close: () => void) => {
  const page = useOptionalPage()
  // Only what opens anew comes before the others.
  watch(
    () => toValue(isOpen),
    (open, _, onCleanup) => open && onCleanup(addBackHandler(close, page)),
    { immediate: true },
  )
}

/**
 * Closes a pop-up whose content breaks: its cover would stay and take every tap. An error in the
 * answer to a tap breaks nothing that is shown.
 */
export const closeOnError = (close: () => void) =>
  onErrorCaptured((_error, _component, where) => {
    if (!/event handler|#runtime-[56]$/.test(where)) close()
  })

const always = (): boolean => true

/**
 * Whether the component's page is on top: an answer that comes after the player left opens nothing.
 * All components of a page get the same function, so it also tells pages apart.
 */
export const useIsOnTop = () => {
  const page = useOptionalPage()
  return page ? hooksOf(page).isOnTop : always
}

/** Whether the player sees the component's page: neither another one nor another app covers it. */
export const useShown = () => {
  const isOnTop = useIsOnTop()
  return computed(() => inForeground.value && isOnTop())
}

/**
 * Runs a step at once, or when the player is back on the page, and free for it; the newest replaces one
 * that waits.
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

/** Keeps a page's address true to what the page shows by now: a reload comes back to that. */
export const useSetPageQuery = () => {
  const page = usePage()
  return (changes: Query) => {
    const { query } = parseUrl(page.url)
    page.url = withQuery(`/${page.spec.path}`, { ...query, ...changes })
  }
}
