import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, h, nextTick, shallowReactive } from 'vue'
import { inForeground } from '@/kit/stack'
import { connections } from '@/server/webSocket'
import PageState from './PageState.vue'

const page = shallowReactive({ state: 'loading' as 'loading' | 'failed' })
const onRetry = vi.fn()
const app = createApp(() => h(PageState, { ...page, onRetry }))
app.mount(document.createElement('div'))

const setState = async (state: typeof page.state) => {
  page.state = state
  await nextTick()
}
const reconnect = () => {
  connections.value += 1
  return nextTick()
}

beforeEach(() => setState('loading'))
afterEach(() => void onRetry.mockClear())

it('asks again when the line is back, once for each connection', async () => {
  await setState('failed')
  expect(onRetry).not.toHaveBeenCalled()
  for (const times of [1, 2]) {
    await reconnect()
    expect(onRetry).toHaveBeenCalledTimes(times)
    await setState('loading')
    await setState('failed')
    expect(onRetry).toHaveBeenCalledTimes(times)
  }
})

it('asks again when the line came back before the question had failed', async () => {
  await reconnect()
  expect(onRetry).not.toHaveBeenCalled()
  await setState('failed')
  expect(onRetry).toHaveBeenCalledTimes(1)
})

it('waits until the player is back, and asks for nothing that has come meanwhile', async () => {
  for (const [state, times] of [
    ['failed', 1],
    ['loading', 1],
  ] as const) {
    await setState('failed')
    inForeground.value = false
    await reconnect()
    expect(onRetry).toHaveBeenCalledTimes(times - (state === 'failed' ? 1 : 0))
    await setState(state)
    inForeground.value = true
    await nextTick()
    expect(onRetry).toHaveBeenCalledTimes(times)
  }
})
