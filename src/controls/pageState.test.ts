/*
 * Mounts one PageState for all tests, drives it through the reactive `page`, and simulates new
 * connections by raising the shared counter `connections`. The tests then count the calls of
 * `onRetry`. Because the component lives on between tests, each one starts from the loading state
 * with a cleared mock.
 */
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

it('retries after reconnecting, once for each new connection', async () => {
  await setState('failed')
  expect(onRetry).not.toHaveBeenCalled()
  for (const times of [1, 2]) {
    await reconnect()
    expect(onRetry).toHaveBeenCalledTimes(times)
    await setState('loading')
    await setState('failed')
    // This connection has already caused its retry, so another failure on it must not cause a
    // second one.
    expect(onRetry).toHaveBeenCalledTimes(times)
  }
})

it('retries if the new connection opened before the request failed', async () => {
  await reconnect()
  expect(onRetry).not.toHaveBeenCalled()
  await setState('failed')
  expect(onRetry).toHaveBeenCalledTimes(1)
})

it('retries only when the player is back in the app, and only if the list is still missing', async () => {
  for (const [state, times] of [
    ['failed', 1],
    ['loading', 1],
  ] as const) {
    await setState('failed')
    inForeground.value = false
    await reconnect()
    // In the background the count stays as it was: 1 - 1 = 0 in the first round, 1 - 0 = 1 in the
    // second.
    expect(onRetry).toHaveBeenCalledTimes(times - (state === 'failed' ? 1 : 0))
    await setState(state)
    inForeground.value = true
    await nextTick()
    expect(onRetry).toHaveBeenCalledTimes(times)
  }
})
