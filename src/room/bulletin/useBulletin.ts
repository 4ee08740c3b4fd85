import { ref } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { useGame } from '@/store'
import { isAccepted } from '@/records'

export const longestBulletin = 1000

/** The notice board that the server keeps for the room. */
export const useBulletin = () => {
  const game = useGame()
  const boardContent = ref('')
  /** The field has held what the server keeps. */
  let isLoaded = false
  return {
    boardContent,
    /** What is written meanwhile stays. */
    async load() {
      const before = boardContent.value
      const reply = await $API.game.showBulletin({ zId: game.roomId }).catch(() => undefined)
      if (!isAccepted(reply) || boardContent.value !== before) return
      boardContent.value = reply.bulletin ?? ''
      isLoaded = true
    },
    /** Nothing when there was no answer. */
    async save() {
      // An empty field that was never filled would wipe the notice.
      if (!isLoaded && !boardContent.value) return void toast('设置失败')
      const reply = await $API.game
        .bulletin({ zId: game.roomId, bulletin: boardContent.value })
        .catch(() => undefined)
      if (reply) toast(isAccepted(reply) ? '设置成功' : reply.error.usermsg || '设置失败')
      return reply
    },
  }
}
