import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'

type Box = Readonly<ShallowRef<HTMLElement | null>>

/** px; nearer to the end nobody reads back. */
const lineHeight = 20

/**
 * Keeps a log at its newest line, unless it `isPaused`; who reads back goes there only with the next
 * line. Told of a new height, its own or that of its lines, it scrolls without a layout of its own.
 */
export const useNewestLine = (log: Box, lines: Box, isPaused = () => false) => {
  let behavior: ScrollBehavior = isPaused() ? 'smooth' : 'instant'
  let newest: Element | null | undefined
  let isReadingBack = false
  let top = 0
  let pageHeight = 0
  const growth = new ResizeObserver(() => {
    const last = lines.value?.lastElementChild
    if (isPaused() || (isReadingBack && last === newest)) return
    newest = last
    isReadingBack = false
    log.value?.scrollTo({ top: log.value.scrollHeight, behavior })
    behavior = 'smooth'
  })
  // Fingers, wheel and keys alike.
  const onScroll = ({ currentTarget }: Event) => {
    const { scrollTop, scrollHeight, clientHeight } = currentTarget as HTMLElement
    const isAtEnd = scrollHeight - clientHeight - scrollTop < lineHeight
    // A page that grows when the keyboard closes moves the lines by itself.
    const goesBack = scrollTop < top && innerHeight === pageHeight
    isReadingBack = !isAtEnd && (isReadingBack || goesBack)
    top = scrollTop
    pageHeight = innerHeight
  }
  onMounted(() => {
    for (const box of [log.value, lines.value]) if (box) growth.observe(box, { box: 'border-box' })
    log.value?.addEventListener('scroll', onScroll)
  })
  onBeforeUnmount(() => growth.disconnect())
}
