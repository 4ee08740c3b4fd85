/** Returns the text of a field. For `@input`: `v-model` would wait until a word is composed. */
export const textIn = ({ target }: Event) => (target as HTMLInputElement).value
