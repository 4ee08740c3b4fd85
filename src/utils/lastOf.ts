import { computed, type Ref } from 'vue'

/** What there is, or was last: a card that fades keeps its content. */
export const lastOf = <T>(source: Ref<T | undefined>) =>
  computed<T | undefined>((last) => source.value ?? last)
