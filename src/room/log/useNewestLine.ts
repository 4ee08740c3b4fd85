import { onBeforeUnmount, onMounted, type ShallowRef } from 'vue'

type Box = Readonly<ShallowRef<HTMLElement | null>>

/**
 * Keeps a log at its newest line, unless it `rests`. Told of a new height, its own or that of its
 * lines, it scrolls without a layout of its own.
 */
export const useNewestLine = (log: Box, lines: Box, rests = () => false) => {
  let behavior: ScrollBehavior = rests() ? 'smooth' : 'instant'
  const growth = new ResizeObserver(() => {
    if (rests()) return
    log.value?.scrollTo({ top: log.value.scrollHeight, behavior })
    behavior = 'smooth'
  })
  onMounted(() => {
    for (const box of [log.value, lines.value]) if (box) growth.observe(box, { box: 'border-box' })
  })
  onBeforeUnmount(() => growth.disconnect())
}
