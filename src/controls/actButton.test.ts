/*
 * Mounts two buttons that share one `act` function, and checks that each is busy only until its
 * own promise resolves.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick } from 'vue'
import ActButton from './ActButton.vue'

vi.mock('@/utils/effect', () => ({ clickSound: '', selectSound: '' }))

it("a button shows its own pending request, and doesn't block other buttons", async () => {
  // Keeps the resolve functions in the order of the calls, so that the test decides which request
  // ends first.
  const sendReplies: (() => void)[] = []
  const act = vi.fn(() => new Promise<void>((resolve) => sendReplies.push(resolve)))
  const host = document.createElement('div')
  createApp(() => [1, 2].map((key) => h(ActButton, { key, act }, () => '领取'))).mount(host)
  const buttons = [...host.querySelectorAll('button')]
  buttons.forEach((button) => button.click())
  await nextTick()
  // Falls back to the attribute where the element has no `ariaBusy` property.
  const busy = () => buttons.map((button) => button.ariaBusy ?? button.getAttribute('aria-busy'))
  expect([act.mock.calls.length, busy()]).toEqual([2, ['true', 'true']])
  sendReplies[0]()
  await vi.waitFor(() => expect(busy()).toEqual(['false', 'true']))
})
