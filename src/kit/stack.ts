import { type Component, computed, ref, shallowReactive, watch } from 'vue'
import type { Query } from './url'

export interface TitleButton {
  readonly text?: string
  /** Name of a Vant icon, and what a screen reader calls it. */
  readonly icon?: string
  readonly label?: string
}

/** A page that can be opened by its route, with its window options. */
export interface PageSpec {
  readonly path: string
  readonly load: () => Promise<{ default: Component }>
  readonly title?: string
  /** The page draws its own header. */
  readonly ownHeader?: boolean
  readonly fixed?: boolean
  readonly noBounce?: boolean
  readonly barColor?: string
  /** The page and the tab bar below it are dark. */
  readonly night?: boolean
  /** A page of the day whose own header is dark: the clock above it must be light. */
  readonly darkTop?: boolean
  readonly buttons?: readonly TitleButton[]
  /** What the page is opened with must not show in a browser's address, nor come from a link. */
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
  /** A page is mounted when it is on top for the first time. */
  isMounted: boolean
}

/** The open pages, the top one last. */
export const stack = shallowReactive<OpenPage[]>([])
export const top = computed(() => stack.at(-1))
/** The player sees the app: neither another one nor a locked screen covers it. */
export const inForeground = ref(true)

/** Tells whether the page that is on top now is there still, or again. */
export const markTopPage = () => {
  const page = top.value
  return () => top.value === page
}

/** Settles when another page takes the place of the one that is on top now. */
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
