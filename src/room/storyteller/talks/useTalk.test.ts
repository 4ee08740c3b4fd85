import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { $API } from '@/api'
import { useGame } from '@/store'
import { useTalk } from './useTalk'

it.each([
  ['sends what the spy has read', 7, 1],
  ['keeps it from the next game', 8, 0],
])('%s', async (_, gameId, lines) => {
  setActivePinia(createPinia())
  const game = useGame()
  game.setGameId(7)
  game.setLocalChatDataSon({ key: 6, data: [] })
  const post = vi.spyOn($API.chat, 'sendGameChatMessage').mockReset()
  post.mockResolvedValue({ code: 200, message: '', data: undefined })
  vi.spyOn($API.game, 'ostravelGetSpyContent').mockImplementation(async () => {
    game.setGameId(gameId)
    return { error: { errno: 200, errmsg: '', usermsg: '' }, strContent: '3号是恶魔' }
  })
  const scope = effectScope()
  const talk = scope.run(useTalk)!
  await talk.select({ receiver_id: 6, talk_type: 1, name: '', unread_num: 0 })
  await talk.sendSpyContent()
  expect(post).toHaveBeenCalledTimes(lines)
  scope.stop()
})
