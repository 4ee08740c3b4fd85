import { type Ref, shallowReactive, watchSyncEffect } from 'vue'
import { emptyComposingField } from '@/kit'
import { noMultipleClicks } from './tap'
import { textIn } from './textIn'

/** Keeps texts that couldn't be sent, and puts them back into their field once it is empty. */
export const useFailedTexts = (field: Ref<string>) => {
  const texts = shallowReactive(new Set<string>())
  watchSyncEffect(() => {
    if (field.value) return
    const [text = ''] = texts
    texts.delete(text)
    field.value = text
  })
  let guarded = noMultipleClicks()
  return {
    /** Handler for `@input`. */
    write(event: Event) {
      field.value = textIn(event)
      // Accept the next tap even if it follows the last one quickly: the player has changed the
      // text in between, so the tap is meant for the new text.
      guarded = noMultipleClicks()
    },
    /**
     * Calls `send` on a tap. Ignores the second of two quick taps: it would send an unsent text
     * that has just returned to the field.
     */
    onTap: (send: () => unknown) => guarded(send),
    keep(text: string) {
      if (field.value !== text) texts.add(text)
    },
    /** Call when a text is being sent or has arrived: then it must not return to the field. */
    clear(text: string) {
      texts.delete(text)
      // The player may already be writing the next text.
      if (field.value !== text) return
      emptyComposingField(text)
      field.value = ''
    },
  }
}
