import { ref } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { useGame } from '@/store'
import { isAccepted } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { oneAtATime } from '@/utils/oneAtATime'

export const longestBulletin = 1000

/** The notice board that the server keeps for the room. */
export const useBulletin = () => {
  const game = useGame()
  const boardContent = ref('')
  /** The field has held what the server keeps. */
  let isLoaded = false
  const { busy, run } = oneAtATime()
  return {
    boardContent,
    /** It is being saved. */
    busy,
    /** What is written meanwhile stays. */
    async load() {
      const before = boardContent.value
      const reply = await $API.game.showBulletin({ zId: game.roomId }).catch(() => undefined)
      if (!isAccepted(reply) || boardContent.value !== before) return
      boardContent.value = reply.bulletin ?? ''
      isLoaded = true
    },
    /** Tells whether the field can go: the server has answered, and nothing was written meanwhile. */
    save: () =>
      run('正在保存公告', async () => {
        const bulletin = boardContent.value
        // An empty field that was never filled would wipe the notice.
        if (!isLoaded && !bulletin) return void toast('设置失败')
        const reply = await $API.game
          .bulletin({ zId: game.roomId, bulletin })
          .catch(() => undefined)
        if (!reply) return tellNoAnswer()
        toast(isAccepted(reply) ? '设置成功' : reply.error.usermsg || '设置失败')
        return boardContent.value === bulletin
      }),
  }
}
