/*
 * Fetches the replay of one game and keeps it together with a loading state and a message for the
 * view.
 */
import { ref, shallowRef } from 'vue'
import { isAccepted, received, type StorytellerReplay, type TeamVoteReplay } from '@/records'
import { fetchOrToast } from '@/server/requestOrToast'

interface Replays {
  'u/Tolvaneresinfo': TeamVoteReplay
  'u/gameresinfo': StorytellerReplay
}

/** Loads the replay of a finished game. `refusal` is the message to show if there is none. */
export const useReplay = <Path extends keyof Replays>(path: Path) => {
  const gId = ref('')
  const replay = shallowRef<Replays[Path]>()
  const state = ref<'loading' | 'empty' | 'failed'>('loading')
  const refusal = ref('')

  // Without an argument it loads the last requested game again.
  const load = async (game = gId.value) => {
    gId.value = game
    state.value = 'loading'
    const reply = await fetchOrToast(path, { gId: game })
    if (isAccepted(reply)) replay.value = received(reply as never)
    // An accepted reply ends in 'empty' too, so look at `replay` first. 'failed' means that there
    // was no reply.
    state.value = reply ? 'empty' : 'failed'
    refusal.value = reply?.error.usermsg || '没有这局游戏的复盘'
  }
  return { replay, state, refusal, load }
}
