import { onScopeDispose, shallowReactive } from 'vue'
import { useIsOnTop } from '@/kit'
import { useDialogue } from '@/store'

interface PageWithPrompts {
  readonly isOnTop: () => boolean
  /** Whether another pop-up on this page must be closed before a prompt may show. */
  readonly hasOtherPopUp: () => boolean
}

const pagesWithPrompts = shallowReactive(new Set<PageWithPrompts>())

/** Allows entry prompts over this page: they say why the player can't enter a room yet. */
export const allowEntryPrompts = (page: PageWithPrompts) => {
  const dialogue = useDialogue()
  pagesWithPrompts.add(page)
  onScopeDispose(() => {
    pagesWithPrompts.delete(page)
    if (dialogue.entryPrompt?.isOnTop === page.isOnTop) dialogue.setEntryPrompt(undefined)
  })
}

/**
 * Returns the entry prompt to show over the visible page; undefined if there is none. Prompts
 * appear only over pages with `allowEntryPrompts`: they must not cover a running game, or the page
 * on which the player solves the problem.
 */
export const currentEntryPrompt = () => {
  const here = [...pagesWithPrompts].filter(({ isOnTop }) => isOnTop())
  if (!here.length || here.some(({ hasOtherPopUp }) => hasOtherPopUp())) return
  const { chenmiShow, entryPrompt } = useDialogue()
  if (chenmiShow) return 'chenmiShow'
  return entryPrompt?.isOnTop() ? entryPrompt.about : undefined
}

/** Returns a function that checks whether an entry prompt is open: other pop-ups wait for it. */
export const useIsEntryPromptOpen = () => {
  const isOnTop = useIsOnTop()
  const dialogue = useDialogue()
  return () => dialogue.chenmiShow || dialogue.entryPrompt?.isOnTop === isOnTop
}
