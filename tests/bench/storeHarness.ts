import { createPinia, storeToRefs } from 'pinia'
import { createApp, defineComponent, h, nextTick } from 'vue'
import type { ImReply, PushFrame, TeamVoteStatus } from '@/records'
import { gameSBack } from '@/room/teamVote/status'
import { useGame } from '@/store'
import type { WebSocketClient } from '../../src/server/webSocket'
import { applyPush } from '../../src/app/pushes'

/** Fields that `Reader` ignores: the countdown runs without replies, server times aren't shown. */
const skippedFields = ['timerTime', 'newestStatus']

/** Reads all other fields of the store, as the components of a room do together. */
const Reader = defineComponent({
  setup() {
    const fields = Object.entries(storeToRefs(useGame())).filter(
      ([name]) => !skippedFields.includes(name),
    )
    return () => {
      bench.renders += 1
      return h('p', fields.filter(([, field]) => field.value).length)
    }
  },
})

const socket = { send() {} } as Partial<WebSocketClient> as WebSocketClient

/** Functions with which the benchmark applies recorded replies and pushes to the app's store. */
export const bench = {
  renders: 0,
  /** Call before replaying a game: the store would ignore replies older than the last one. */
  playAgain: () => useGame().setNewestStatus({ gId: 0, serverTime: 0 }),
  /** Applies a reply. Returns the time until watchers and page are up to date, in ms. */
  async reply(text: string) {
    const start = performance.now()
    gameSBack(JSON.parse(text) as ImReply<TeamVoteStatus>)
    await nextTick()
    return performance.now() - start
  },
  async push(frame: PushFrame) {
    applyPush(frame, socket)
    await nextTick()
    const game = useGame()
    game.clearWatiGiftList()
    game.clearWatiDanMuList()
  },
}

createApp(Reader).use(createPinia()).mount('#room')
useGame().setRoomId(8264)
