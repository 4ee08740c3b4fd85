import { computed, type Ref } from 'vue'

/** Returns the present value, or else the last one: a card keeps its content while it fades. */
export const lastOf = <T>(source: Ref<T | undefined>) =>
  computed<T | undefined>((last) => source.value ?? last)
