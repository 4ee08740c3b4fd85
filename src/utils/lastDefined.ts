import { computed, type Ref } from 'vue'

/** Returns the last value that wasn't undefined: a card keeps its content while fading out. */
export const lastDefined = <T>(source: Ref<T | undefined>) =>
  computed<T | undefined>((last) => source.value ?? last)
