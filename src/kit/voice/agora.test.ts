import { expect, test, vi } from 'vitest'
import { dialAgora } from './agora'
import type { Microphone } from './microphone'

const sdk = vi.hoisted(() => ({ published: new Set<unknown>(), open: 0 }))

vi.mock('agora-rtc-sdk-ng', () => {
  const wait = () => new Promise((resolve) => setTimeout(resolve))
  const client = {
    remoteUsers: [],
    on: () => {},
    join: wait,
    leave: wait,
    publish: (track: unknown) => wait().then(() => sdk.published.add(track)),
    unpublish: (track: unknown) => wait().then(() => sdk.published.delete(track)),
  }
  return {
    default: {
      setLogLevel: () => {},
      createClient: () => client,
      createCustomAudioTrack: () => (sdk.open++, { close: () => sdk.open-- }),
    },
  }
})

test('the last tap on the microphone holds, however fast they come', async () => {
  const line = await dialAgora('id')(
    { token: '', channel: '1', uid: 1 },
    {
      profile: 'live',
      signal: new AbortController().signal,
      heard: (uids) => uids,
      onTokenExpiring: () => {},
      onLost: () => {},
    },
  )
  const microphone = { track: { clone: () => ({}) } } as unknown as Microphone

  void line.send(microphone)
  void line.send()
  await line.send(microphone)
  expect([sdk.published.size, sdk.open]).toEqual([1, 1])

  void line.send()
  void line.send(microphone)
  await line.send()
  expect([sdk.published.size, sdk.open]).toEqual([0, 0])

  await line.send(microphone)
  await line.hangUp()
  expect(sdk.open).toBe(0)
})
