import { onScopeDispose } from 'vue'
import { onMicrophoneChange, storage } from '@/kit'

const stayQuiet = () => {}

/**
 * Runs a step each time when there may be a microphone at last. Where none opens after all, `orElse` tells
 * the player nothing: he has not asked for it, and headphones are no microphone.
 */
export const useMicrophoneChange = (step: (orElse: () => void) => void) =>
  onScopeDispose(
    onMicrophoneChange((isAllowedNow) => {
      // What the player answered before no longer holds.
      if (isAllowedNow) storage.remove('android.permission.RECORD_AUDIO')
      step(stayQuiet)
    }),
  )
