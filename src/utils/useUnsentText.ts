import { type Ref, shallowReactive, watchSyncEffect } from 'vue'
import { deleteComposingText } from '@/kit'
import { noMultipleClicks } from './tap'
import { textIn } from './textIn'

/** Texts that have not got through come back into their field as soon as nothing else stands in it. */
export const useUnsentText = (field: Ref<string>) => {
  const texts = shallowReactive(new Set<string>())
  watchSyncEffect(() => {
    if (field.value) return
    const [text = ''] = texts
    texts.delete(text)
    field.value = text
  })
  let guarded = noMultipleClicks()
  return {
    /** For `@input`. */
    write(event: Event) {
      field.value = textIn(event)
      // What he has just written did not come back.
      guarded = noMultipleClicks()
    },
    /** Sends, but not what has come back between two quick taps. */
    onTap: (send: () => unknown) => guarded(send),
    keep(text: string) {
      if (field.value !== text) texts.add(text)
    },
    /** It has got through, or is on its way again. */
    clear(text: string) {
      texts.delete(text)
      // He may be writing the next one already.
      if (field.value !== text) return
      deleteComposingText(text)
      field.value = ''
    },
  }
}
