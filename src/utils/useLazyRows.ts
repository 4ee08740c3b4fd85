import { computed, onBeforeUnmount, type Ref, ref, watch } from 'vue'

const batch = 20

/**
 * The rows of a long list that are near the screen: building hundreds of them at once takes a phone
 * seconds. `end` is an element of the class `rows-end`, which stands behind them while rows are missing.
 */
export const useLazyRows = <Row>(
  rows: () => readonly Row[],
  end: Readonly<Ref<HTMLElement | null>>,
) => {
  const count = ref(batch)
  const observer = new IntersectionObserver((entries) => {
    if (entries.at(-1)?.isIntersecting) count.value += batch
  })
  // One that stays in sight is told of once.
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
