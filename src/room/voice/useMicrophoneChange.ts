import { onScopeDispose } from 'vue'
import { onMicrophoneChange, storage } from '@/kit'

const stayQuiet = () => {}

/**
 * Calls `step` when a microphone may have become available. `step` must pass its parameter to the
 * voice's `open`: then the player, who hasn't tapped anything, gets no message if the microphone
 * doesn't open.
 */
export const useMicrophoneChange = (step: (orElse: () => void) => void) =>
  onScopeDispose(
    onMicrophoneChange((isAllowedNow) => {
      // The player has just allowed microphones: forget the earlier refusal.
      if (isAllowedNow) storage.remove('android.permission.RECORD_AUDIO')
      step(stayQuiet)
    }),
  )
