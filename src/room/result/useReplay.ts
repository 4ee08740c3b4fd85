import { ref, shallowRef } from 'vue'
import { isAccepted, type Replies } from '@/records'
import { askEndpoint } from '@/server/endpoint'

/** The record of a finished game, and what stands in its place while there is none. */
export const useReplay = <Path extends 'u/Tolvaneresinfo' | 'u/gameresinfo'>(path: Path) => {
  const gId = ref('')
  const replay = shallowRef<Replies[Path]>()
  const state = ref<'loading' | 'empty' | 'failed'>('loading')
  const refusal = ref('')

  const load = async (game = gId.value) => {
    gId.value = game
    state.value = 'loading'
    const reply = await askEndpoint(path, { gId: game })
    if (isAccepted(reply)) replay.value = reply as Replies[Path]
    state.value = reply ? 'empty' : 'failed'
    refusal.value = reply?.error.usermsg || '没有这局游戏的复盘'
  }
  return { replay, state, refusal, load }
}
