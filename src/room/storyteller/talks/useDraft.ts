import { computed, reactive, ref, type Ref } from 'vue'
import type { TalkItem } from '@/records'
import { useGame } from '@/store'
import { useUnsentText } from '@/utils/useUnsentText'

const createDraft = () => {
  const text = ref('')
  return reactive({ text, ...useUnsentText(text) })
}

/**
 * What the player writes in the open conversation. Each has a draft of its own, in each game: a secret
 * never stands in the field of somebody else, where the next tap would send it.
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
