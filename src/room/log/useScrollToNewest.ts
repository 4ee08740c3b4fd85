import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'

type Box = Readonly<ShallowRef<HTMLElement | null>>

/** Distance from the end, in px, up to which a log counts as scrolled to its end. */
const endTolerance = 20

/**
 * Scrolls a log to its newest message when the height of the log or its content changes, unless
 * `isPaused`. If the player has scrolled back, only a new message scrolls the log.
 */
export const useScrollToNewest = (log: Box, lines: Box, isPaused = () => false) => {
  let behavior: ScrollBehavior = isPaused() ? 'smooth' : 'instant'
  let newest: Element | null | undefined
  let isReadingBack = false
  let top = 0
  let pageHeight = 0
  const sizeObserver = new ResizeObserver(() => {
    const last = lines.value?.lastElementChild
    if (isPaused() || (isReadingBack && last === newest)) return
    newest = last
    isReadingBack = false
    log.value?.scrollTo({ top: log.value.scrollHeight, behavior })
    behavior = 'smooth'
  })
  // Notices when the player scrolls back, by touch, wheel or keys.
  const onScroll = ({ currentTarget }: Event) => {
    const { scrollTop, scrollHeight, clientHeight } = currentTarget as HTMLElement
    const isAtEnd = scrollHeight - clientHeight - scrollTop < endTolerance
    // Closing the keyboard also changes `scrollTop`: don't take that for scrolling by the player.
    const goesBack = scrollTop < top && innerHeight === pageHeight
    isReadingBack = !isAtEnd && (isReadingBack || goesBack)
    top = scrollTop
    pageHeight = innerHeight
  }
  onMounted(() => {
    for (const box of [log.value, lines.value])
      if (box) sizeObserver.observe(box, { box: 'border-box' })
    log.value?.addEventListener('scroll', onScroll)
  })
  onBeforeUnmount(() => sizeObserver.disconnect())
}
