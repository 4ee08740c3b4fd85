import { computed, type Ref } from 'vue'

/** Returns the value, or the last one if it is undefined: a card keeps its content while fading. */
export const lastOf = <T>(source: Ref<T | undefined>) =>
  computed<T | undefined>((last) => source.value ?? last)
