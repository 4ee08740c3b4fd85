import { ref } from 'vue'

/** The open tab of the notes on a user card, kept from one card to the next: 1 marks, 2 roles. */
export const noteTab = ref<1 | 2>(1)
