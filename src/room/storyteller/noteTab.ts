import { ref } from 'vue'

/** Open tab of the notes, the same on all user cards: 1 = states, 2 = roles. */
export const noteTab = ref<1 | 2>(1)
