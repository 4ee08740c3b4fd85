import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import { ApiErrno, type ImReply, type ScriptConfig, type StorytellerStatus } from '@/records'
import { type Poll, startPoll } from '@/server/poll'
import { useGame } from './game'
import type { Id } from './game/state'

/** What the storyteller rooms keep beyond their page: the status poll and the script. */
export const useCommon = defineStore('common', () => {
  const roleInfo = shallowRef<Partial<ScriptConfig>>({})
  let poll: Poll | undefined

  const stopSocketTimer = () => {
    poll?.stop()
    poll = undefined
  }

  return {
    roleInfo,

    /** Polls the status of a game until it is stopped, also while the room hangs in the bubble. */
    startSocketTimer(gameId: Id, take: (reply: ImReply<StorytellerStatus>) => void) {
      stopSocketTimer()
      const game = useGame()
      poll = startPoll({
        every: 2000,
        subject: () => (`${game.gameId}` === `${gameId}` ? gameId : undefined),
        ask: () => $API.short.gameBS({ uId: storage.get('uid'), gameId, lastMId: 0 }),
        take,
      })
    },
    stopSocketTimer,
    /** Asks at once, to show the effect of an own action. */
    getGameStatus: async () => poll?.ask(),

    /** Fetches the storyteller script. Rejects without an answer. */
    async fetchRoleInfo(params = { type: 1 }) {
      const reply = await $API.myCommon.getRoleinfo(params)
      if (reply.error.errno === ApiErrno.ok) roleInfo.value = reply
      return reply
    },
  }
})
