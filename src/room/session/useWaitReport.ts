import { waitingPhase } from '@/records'
import { report } from '@/api'
import { watch } from 'vue'
import { storage } from '@/kit'
import { useGame } from '@/store'

const key = 'initiateTimestamp'

/** Reports how many seconds a player waited in the room until the game started. */
export const useWaitReport = (event: string, startPhase: number) => {
  const game = useGame()
  watch(
    () => game.phase,
    (phase) => {
      if (phase === waitingPhase) storage.set(key, Date.now())
      if (phase < startPhase) return
      const since = Number(storage.get(key))
      storage.remove(key)
      if (phase !== startPhase || !since || game.bolSpectator) return
      report(event, { stay: (Date.now() - since) / 1000 })
    },
  )
}
