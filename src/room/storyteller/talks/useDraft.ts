import { computed, reactive, ref, type Ref } from 'vue'
import type { TalkItem } from '@/records'
import { useGame } from '@/store'
import { useFailedTexts } from '@/utils/useFailedTexts'

const createDraft = () => {
  const text = ref('')
  return reactive({ text, ...useFailedTexts(text) })
}

/**
 * Returns the draft of the open conversation. Each conversation has its own draft in each game, so
 * that no secret gets into the input for another player, where the next tap would send it.
 */
export const useDraft = (talk: Ref<TalkItem | undefined>) => {
  const game = useGame()
  const drafts = new Map<string, ReturnType<typeof createDraft>>()
  return computed(() => {
    const key = `${game.gameId} ${talk.value?.receiver_id}`
    const draft = drafts.get(key) ?? createDraft()
    drafts.set(key, draft)
    return draft
  })
}
