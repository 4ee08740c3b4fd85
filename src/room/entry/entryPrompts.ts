import { onScopeDispose, shallowReactive } from 'vue'
import { useIsOnTop } from '@/kit'
import { useDialogue } from '@/store'

interface PromptPage {
  readonly isOnTop: () => boolean
  /** The player has to answer something else on this page first. */
  readonly isHeld: () => boolean
}

const promptPages = shallowReactive(new Set<PromptPage>())

/** Lets the questions that a player must answer before entering a room show over the component's page. */
export const allowEntryPrompts = (page: PromptPage) => {
  const dialogue = useDialogue()
  promptPages.add(page)
  onScopeDispose(() => {
    promptPages.delete(page)
    if (dialogue.entryPrompt?.isOnTop === page.isOnTop) dialogue.setEntryPrompt(undefined)
  })
}

/**
 * The question to show over the visible page, if any. Over other pages it would cover a running game, or
 * the page on which the player does what is asked for.
 */
export const currentEntryPrompt = () => {
  const here = [...promptPages].filter(({ isOnTop }) => isOnTop())
  if (!here.length || here.some(({ isHeld }) => isHeld())) return
  const { chenmiShow, entryPrompt } = useDialogue()
  if (chenmiShow) return 'chenmiShow'
  return entryPrompt?.isOnTop() ? entryPrompt.about : undefined
}

/** Whether a question is open on the component's page: other pop-ups wait for it. */
export const useEntryPromptOpen = () => {
  const isOnTop = useIsOnTop()
  const dialogue = useDialogue()
  return () => dialogue.chenmiShow || dialogue.entryPrompt?.isOnTop === isOnTop
}
