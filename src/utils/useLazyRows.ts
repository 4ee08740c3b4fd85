import { computed, onBeforeUnmount, type Ref, ref, watch } from 'vue'

const batch = 20

/**
 * Returns only the first rows of a long list, and more as the player scrolls: building hundreds of
 * rows at once takes a phone seconds. `end` is an element with the class `rows-end` after the last
 * row, shown while `hasMore`.
 */
export const useLazyRows = <Row>(
  rows: () => readonly Row[],
  end: Readonly<Ref<HTMLElement | null>>,
) => {
  const count = ref(batch)
  const observer = new IntersectionObserver((entries) => {
    if (entries.at(-1)?.isIntersecting) count.value += batch
  })
  // An observer reports an element only once while it stays visible, so observe it again.
  watch(
    [end, count],
    () => {
      observer.disconnect()
      if (end.value) observer.observe(end.value)
    },
    { flush: 'post' },
  )
  onBeforeUnmount(() => observer.disconnect())
  return {
    shownRows: computed(() => rows().slice(0, count.value)),
    hasMore: computed(() => count.value < rows().length),
  }
}
