import { onScopeDispose, shallowReactive } from 'vue'
import { useIsOnTop } from '@/kit'
import { useDialogue } from '@/store'

interface PromptPage {
  readonly isOnTop: () => boolean
  /** The player has to answer something else on this page first. */
  readonly isHeld: () => boolean
}

/** Those of all living pages. */
const promptPages = shallowReactive(new Set<PromptPage>())

/** Gives the component's page a door, over which questions may show. */
export const allowEntryPrompts = (page: PromptPage) => {
  const dialogue = useDialogue()
  promptPages.add(page)
  onScopeDispose(() => {
    promptPages.delete(page)
    if (dialogue.entryPrompt?.isOnTop === page.isOnTop) dialogue.setEntryPrompt(undefined)
  })
}

/**
 * What the door asks over the page that the player sees. Elsewhere a question would cover a running
 * game, or the page on which he does what is asked for.
 */
export const currentEntryPrompt = () => {
  const here = [...promptPages].filter(({ isOnTop }) => isOnTop())
  if (!here.length || here.some(({ isHeld }) => isHeld())) return
  const { chenmiShow, entryPrompt } = useDialogue()
  if (chenmiShow) return 'chenmiShow'
  return entryPrompt?.isOnTop() ? entryPrompt.about : undefined
}

/** Whether the door has a question for the component's page, on which the rest then waits. */
export const useEntryPromptOpen = () => {
  const isOnTop = useIsOnTop()
  const dialogue = useDialogue()
  return () => dialogue.chenmiShow || dialogue.entryPrompt?.isOnTop === isOnTop
}
