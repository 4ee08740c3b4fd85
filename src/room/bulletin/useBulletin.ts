import { computed, ref } from 'vue'
import { $API } from '@/api'
import { toast } from '@/kit'
import { useGame } from '@/store'
import { isAccepted } from '@/records'
import { useBusy } from '@/utils/useBusy'

export const longestBulletin = 1000

/** Loads and saves the room's notice board. */
export const useBulletin = () => {
  const game = useGame()
  const boardContent = ref('')
  /** Text that the server has stored; undefined until it has been loaded or saved once. */
  const savedText = ref<string>()
  /** Saves the text. Calls `onSaved` once it is saved, unless the text has changed since sending. */
  const { busy, run: save } = useBusy(async (onSaved: () => void = () => {}) => {
    const bulletin = boardContent.value
    // Don't save an empty text before the notice has loaded: it would delete the notice.
    if (savedText.value === undefined && !bulletin) return toast('设置失败')
    const reply = await $API.game.bulletin({ zId: game.roomId, bulletin })
    if (!isAccepted(reply)) return toast(reply.error.usermsg || '设置失败')
    savedText.value = bulletin
    toast('设置成功')
    if (boardContent.value === bulletin) onSaved()
  })
  return {
    boardContent,
    isChanged: computed(() => boardContent.value !== (savedText.value ?? '')),
    /** Loads the notice into the field, unless the text there changes while loading. */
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
