// @vitest-environment node
import { createPinia, setActivePinia } from 'pinia'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { watch } from 'vue'
import { WebSocket } from 'ws'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ChatMessage, GiftMessage, MedalNoticeItem } from '@/records'
import { showNewMessages } from '@/room/session/messages'
import { useDialogue, useGame } from '@/store'
import { chanceFrom } from '../../sandbox/rooms/testLobby'
import { type Sandbox, startSandbox } from '../../sandbox/server'
import { isConnected, push } from '../../sandbox/sockets'
import { type Player, players } from '../../sandbox/world'
import { WebSocketClient } from '@/server/webSocket'
import { applyPush } from './pushes'

/**
 * Hoisted, so that the mock can hand out this object now and `beforeAll` can fill in the address
 * once the sandbox has started.
 */
const config = vi.hoisted(() => ({ ws: '' }))
vi.mock('@/config', () => ({ $config: config, appSource: 1, sig: '' }))

vi.mock('@/kit', async () => {
  // The test runs in Node, without a browser's storage, so a map takes its place. A missing key
  // reads as "".
  const stored = new Map<string, unknown>()
  return {
    ...(await import('@/kit/socket')),
    ...(await import('@/kit/url')),
    storage: {
      get: (key: string) => stored.get(key) ?? '',
      set: (key: string, value: unknown) => void stored.set(key, value),
    },
  }
})

/** All sockets that the client has opened. Only one may be open at the end. */
const sockets: WebSocket[] = []
const waitOptions = { timeout: 10_000 }
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms))

let sandbox: Sandbox
let player: Player
let client: WebSocketClient

beforeAll(async () => {
  setActivePinia(createPinia())
  vi.stubGlobal(
    'WebSocket',
    class extends WebSocket {
      /**
       * Keeps a record of each socket, so that the test can count the tries to connect and see
       * which sockets are still open.
       */
      constructor(url: string) {
        super(url)
        sockets.push(this)
      }
    },
  )
  // A private message also reloads the chat list. That request fails here at once, as this test
  // only follows pushes and polls.
  vi.spyOn($API.chat, 'serveGetTalkList').mockRejectedValue('not asked here')
  vi.spyOn(console, 'warn').mockReturnValue()
  sandbox = await startSandbox()
  config.ws = `${sandbox.url.replace('http', 'ws')}wss/default.io`
  player = [...players.values()].find(({ isBot }) => !isBot)!
  player.signedIn = true
  storage.set('uid', player.uId)
  storage.set('userInfo', player.record)
})

afterAll(async () => {
  client.close()
  await sandbox.close()
})

it('shows everything once, however often the connection breaks and the server restarts', async () => {
  const game = useGame()
  const { tolvaneId } = player.record.userBase
  const face = { isSelf: 0, userBase: { cdnPortraitUrl: '' } }
  const gifts: GiftMessage[] = []
  // The newest message comes first. Each step adds one gift with the step's number as its `mId`,
  // so the count of gifts is also the newest `mId`.
  const history = (msg: GiftMessage[]) => ({
    msgList: { msgNum: msg.length, msg: [...msg].reverse() },
    lastMId: gifts.length,
  })
  const chance = chanceFrom(7)
  game.setOnceMsg(false)
  game.setVideoSeqId(3)
  const talk: number[] = []
  // Each push replaces `chatList`, so the watcher must run synchronously: a deferred one would
  // miss a message that is replaced within the same tick.
  watch(
    () => useDialogue().chatList,
    (messages) => talk.push(...messages.map(({ id }) => id)),
    { flush: 'sync' },
  )
  // Wait 500 ms for heartbeats: late replies on a busy machine must not count as outages.
  client = new WebSocketClient(applyPush, undefined, undefined, 500, 10)
  const polls: Promise<void>[] = []

  for (let step = 1; step <= 120; step++) {
    // Steps 40, 80 and 120 stop the server, wait until the client has tried to connect again, and
    // start a new server. It needs the same port, because the client keeps using the address in
    // `config.ws`.
    if (step % 40 === 0) {
      await sandbox.close()
      const tries = sockets.length
      await vi.waitFor(() => expect(sockets.length).toBeGreaterThan(tries))
      sandbox = await startSandbox({ port: Number(new URL(sandbox.url).port) })
      await vi.waitFor(() => expect(isConnected(player)).toBe(true), waitOptions)
    } else if (chance() < 0.1) {
      // Doesn't wait until the player is connected again, so the pushes of this step can fall into
      // the gap.
      sandbox.control.drop({})
    }

    const chatRow = { id: step, sender_id: 1 } as unknown as ChatMessage
    push(player, {
      event: 'event_talk',
      content: { sender_id: 1, receiver_id: tolvaneId, data: chatRow },
    })
    push(player, { event: 'MedalNotice', content: [{ id: step } as MedalNoticeItem] })
    const gift = { mId: step, mType: 3, content: 'a b c', user: face, yuser: face }
    gifts.push(gift as unknown as GiftMessage)
    // Each push carries all gifts so far: 30 of them at step 30, of which the client may already
    // have shown 29. Gifts missed during an outage therefore arrive with a later push, and the
    // known ones must not be shown again.
    push(player, { event: 'TolvaneGameMsgResponse', content: history(gifts) })
    // A poll of the room returns the whole list as it was a moment ago.
    const polled = history([...gifts])
    // A step pauses for 5 ms, but a poll is delayed by up to about 20 ms. Its list can thus be
    // older than what the pushes have shown meanwhile.
    if (step % 5 === 0) polls.push(pause(chance() * 20).then(() => showNewMessages(polled)))
    await pause(5)
  }

  const newest = { id: 999, sender_id: 1 } as unknown as ChatMessage
  // Pushes the message again at each try, as a single push could be lost while the client is still
  // connecting.
  await vi.waitFor(() => {
    const content = { sender_id: 1, receiver_id: tolvaneId, data: newest }
    push(player, { event: 'event_talk', content })
    expect(talk).toContain(999)
  }, waitOptions)
  await Promise.all(polls)
  // The full list fills any gap that is left; the same list a second time must add nothing.
  showNewMessages(history(gifts))
  showNewMessages(history(gifts))
  // The player on seat 3 is still speaking.
  expect(game.videoSeqId).toBe(3)
  const numbers = gifts.map(({ mId }) => mId)
  const shown = game.waitGiftList.map(({ mId }) => Number(mId))
  // Sorted, because the gifts only have to be complete and without repeats; their order isn't
  // checked.
  expect([...shown].sort((a, b) => a - b)).toEqual(numbers)
  expect(game.waitMedalArr.map(({ id }) => id).sort((a, b) => a - b)).toEqual(numbers)
  // The newest message may have arrived several times, so it is left out. The others are checked
  // for repeats, not for gaps.
  const steps = talk.filter((id) => id !== newest.id)
  expect(new Set(steps).size).toBe(steps.length)
  // The first connection and at least one more for each of the three restarts make four.
  expect(sockets.length).toBeGreaterThan(3)
  const isOpen = ({ readyState }: WebSocket) => readyState === WebSocket.OPEN
  await vi.waitFor(() => expect(sockets.filter(isOpen)).toHaveLength(1), waitOptions)
}, 60_000)
