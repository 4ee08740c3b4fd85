import { createPinia, storeToRefs } from 'pinia'
import { createApp, defineComponent, h, nextTick } from 'vue'
import type { ImReply, PushFrame, TeamVoteStatus } from '@/records'
import { gameSBack } from '@/room/teamVote/status'
import { useGame } from '@/store'
import type { WebSocketClient } from '../../src/server/webSocket'
import { applyPush } from '../../src/app/pushes'

/** The countdown ticks by itself, and no component reads the servers' clock. */
const clocks = ['timerTime', 'newestStatus']

/** Reads every field, as all components of a room together do. */
const Reader = defineComponent({
  setup() {
    const fields = Object.entries(storeToRefs(useGame())).filter(([name]) => !clocks.includes(name))
    return () => {
      bench.renders += 1
      return h('p', fields.filter(([, field]) => field.value).length)
    }
  },
})

const socket = { send() {} } as Partial<WebSocketClient> as WebSocketClient

/** Lets the browser apply recorded replies to the app's own store. */
export const bench = {
  renders: 0,
  /** The replies of a game that is played again are older than the last one, and count all the same. */
  playAgain: () => useGame().setNewestStatus({ gId: 0, serverTime: 0 }),
  /** Milliseconds from the text of a reply to the last watcher and render. */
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
