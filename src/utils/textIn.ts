/** For `@input`, where `v-model` would wait for the end of a word that a keyboard composes. */
export const textIn = ({ target }: Event) => (target as HTMLInputElement).value
