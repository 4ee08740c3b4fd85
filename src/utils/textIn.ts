/** Returns a field's text. Use it with `@input`: `v-model` ignores unfinished Chinese input. */
export const textIn = ({ target }: Event) => (target as HTMLInputElement).value
