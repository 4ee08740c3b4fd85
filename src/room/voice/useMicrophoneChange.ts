import { onScopeDispose } from 'vue'
import { onMicrophoneChange, storage } from '@/kit'

const stayQuiet = () => {}

/**
 * Calls `step` when a microphone may have become available. `step` gets a function that does
 * nothing, to be called if none opens: the player hasn't asked for it.
 */
export const useMicrophoneChange = (step: (orElse: () => void) => void) =>
  onScopeDispose(
    onMicrophoneChange((isAllowedNow) => {
      // The player's earlier refusal no longer holds.
      if (isAllowedNow) storage.remove('android.permission.RECORD_AUDIO')
      step(stayQuiet)
    }),
  )
