import { computed, ref } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { useGame } from '@/store'
import { isAccepted } from '@/records'
import { useBusy } from '@/utils/useBusy'

export const longestBulletin = 1000

/** The notice board that the server keeps for the room. */
export const useBulletin = () => {
  const game = useGame()
  const boardContent = ref('')
  /** What the server keeps, once the field has held it. */
  const savedText = ref<string>()
  /** `done` follows once the server has answered, unless more was written meanwhile. */
  const { busy, run: save } = useBusy(async (onReply: () => void = () => {}) => {
    const bulletin = boardContent.value
    // An empty field that was never filled would wipe the notice.
    if (savedText.value === undefined && !bulletin) return toast('设置失败')
    const reply = await $API.game.bulletin({ zId: game.roomId, bulletin })
    if (isAccepted(reply)) savedText.value = bulletin
    toast(isAccepted(reply) ? '设置成功' : reply.error.usermsg || '设置失败')
    if (boardContent.value === bulletin) onReply()
  })
  return {
    boardContent,
    isChanged: computed(() => boardContent.value !== (savedText.value ?? '')),
    /** What is written meanwhile stays. */
    async load() {
      const before = boardContent.value
      const reply = await $API.game.showBulletin({ zId: game.roomId }).catch(() => undefined)
      if (!isAccepted(reply) || boardContent.value !== before) return
      savedText.value = boardContent.value = reply.bulletin ?? ''
    },
    busy,
    save,
  }
}
