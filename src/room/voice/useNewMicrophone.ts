import { onScopeDispose } from 'vue'
import { onMicrophone, storage } from '@/kit'

/** Runs a step each time when there may be a microphone at last. */
export const useNewMicrophone = (step: () => void) =>
  onScopeDispose(
    onMicrophone((isAllowedNow) => {
      // What the player answered before no longer holds.
      if (isAllowedNow) storage.remove('android.permission.RECORD_AUDIO')
      step()
    }),
  )
