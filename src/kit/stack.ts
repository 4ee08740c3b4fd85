import { type Component, computed, ref, shallowReactive, watch } from 'vue'
import type { Query } from './url'

export interface TitleButton {
  readonly text?: string
  /** Name of a Vant icon, and the text that screen readers read for it. */
  readonly icon?: string
  readonly label?: string
}

/** A page that can be opened by its route, with its options. */
export interface PageSpec {
  readonly path: string
  readonly load: () => Promise<{ default: Component }>
  readonly title?: string
  /** Whether the page draws its own header. */
  readonly ownHeader?: boolean
  readonly fixed?: boolean
  readonly noBounce?: boolean
  readonly barColor?: string
  /** Whether the page and the tab bar below it are dark. */
  readonly night?: boolean
  /** Whether a light page has a dark header of its own, so that the phone's clock must be light. */
  readonly darkTop?: boolean
  readonly buttons?: readonly TitleButton[]
  /** Whether the page's query is secret: addresses don't show it, and links can't set it. */
  readonly secretQuery?: boolean
}

export interface TabSpec {
  readonly path: string
  readonly text: string
  readonly icon: string
  readonly selectedIcon: string
}

export interface OpenPage {
  readonly id: number
  url: string
  readonly spec: PageSpec
  readonly query: Query
  readonly component: Component
  title: string
  backSwipe: boolean
  /** Whether the page is mounted. That happens when it is on top for the first time. */
  isMounted: boolean
}

/** Open pages, the top one last. */
export const stack = shallowReactive<OpenPage[]>([])
export const top = computed(() => stack.at(-1))
/** Whether the player sees the app, not another app or the lock screen. */
export const inForeground = ref(true)

/** Remembers the top page. Returns a function that returns whether that page is on top. */
export const markTopPage = () => {
  const page = top.value
  return () => top.value === page
}

/** Resolves when another page is on top. */
export const untilTopPageChanges = () => {
  const page = top.value
  return new Promise<void>((resolve) => {
    const stop = watch(
      top,
      (now) => {
        if (now === page) return
        stop()
        resolve()
      },
      { flush: 'sync' },
    )
  })
}
