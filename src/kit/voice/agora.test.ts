/*
 * Tests the Agora connection against a simulated SDK. The hoisted `sdk` object counts open tracks
 * and resumes, and keeps the listeners that the connection registers, so that a test can call them
 * as the SDK would. The client returns the same `remoteUsers` array, so a test adds a voice by
 * pushing to it. Nothing resets this object between tests.
 */
import { expect, test, vi } from 'vitest'
import { connectAgora } from './agora'
import type { Microphone } from './microphone'

const sdk = vi.hoisted(() => ({
  published: new Set<unknown>(),
  open: 0,
  remoteUsers: [] as object[],
  onAutoplayFailed: () => {},
  followSound: (() => {}) as (state: string, before: string) => void,
  resumed: 0,
}))

vi.mock('agora-rtc-sdk-ng', () => {
  // Each reply takes a turn of the event loop, as the timing of quick taps matters here.
  const wait = () => new Promise((resolve) => setTimeout(resolve))
  const client = {
    remoteUsers: sdk.remoteUsers,
    on: () => {},
    join: wait,
    leave: wait,
    publish: (track: unknown) => wait().then(() => sdk.published.add(track)),
    unpublish: (track: unknown) => wait().then(() => sdk.published.delete(track)),
  }
  return {
    default: {
      set onAutoplayFailed(listener: () => void) {
        sdk.onAutoplayFailed = listener
      },
      on: (_: string, listener: typeof sdk.followSound) => (sdk.followSound = listener),
      off: () => {},
      resumeAudioContext: () => sdk.resumed++,
      setLogLevel: () => {},
      createClient: () => client,
      createCustomAudioTrack: () => (sdk.open++, { close: () => sdk.open-- }),
    },
  }
})

const join = () =>
  connectAgora('id')(
    { token: '', channel: '1', uid: 1 },
    {
      profile: 'live',
      signal: new AbortController().signal,
      selectHeard: (uids) => uids,
      onTokenExpiring: () => {},
      onLost: () => {},
    },
  )

test('after quick taps on the microphone button, the last one counts', async () => {
  const connection = await join()
  const microphone = { track: { clone: () => ({}) } } as unknown as Microphone

  // All three calls set the wanted track before the first update runs. That update therefore
  // publishes for the last tap, and the other two find nothing to change.
  void connection.send(microphone)
  void connection.send()
  await connection.send(microphone)
  expect([sdk.published.size, sdk.open]).toEqual([1, 1])

  void connection.send()
  void connection.send(microphone)
  await connection.send()
  expect([sdk.published.size, sdk.open]).toEqual([0, 0])

  await connection.send(microphone)
  // Leaving closes the copy without unpublishing it first, so only `open` is checked.
  await connection.disconnect()
  expect(sdk.open).toBe(0)
})

test('when a microphone has ended, its copy is stopped at once, so that another one can open', async () => {
  const connection = await join()
  const copy = { stop: vi.fn() }
  const track = { readyState: 'live', clone: () => copy }
  await connection.send({ track } as unknown as Microphone)
  void connection.send()
  expect(copy.stop).not.toHaveBeenCalled()
  // Called before the update of the previous `send` runs, so the same copy stays published.
  await connection.send({ track } as unknown as Microphone)
  track.readyState = 'ended'
  // The source has ended, so `send` stops the copy synchronously, before anything is unpublished.
  void connection.send()
  expect(copy.stop).toHaveBeenCalled()
})

test('the first tap after a phone call resumes the voices', async () => {
  await join()
  // The arguments are the new state and the one before. Only a change away from "interrupted"
  // waits for a tap.
  sdk.followSound('interrupted', 'running')
  document.body.click()
  expect(sdk.resumed).toBe(0)
  sdk.followSound('running', 'interrupted')
  document.body.click()
  document.body.click()
  expect(sdk.resumed).toBe(1)
})

test('voices that the browser has blocked start with the first tap', async () => {
  const audioTrack = {
    isAsked: false,
    isPlaying: false,
    play() {
      // A blocked voice ignores further calls of `play` until `stop` resets it, so the connection
      // has to stop it first.
      if (this.isAsked) return
      this.isAsked = true
      this.isPlaying = isTapped
      if (!isTapped) sdk.onAutoplayFailed()
    },
    stop() {
      this.isAsked = this.isPlaying = false
    },
  }
  let isTapped = false
  sdk.remoteUsers.push({ uid: 7, audioTrack })
  const connection = await join()
  connection.updateHeard()
  expect(audioTrack.isPlaying).toBe(false)
  isTapped = true
  document.body.click()
  expect(audioTrack.isPlaying).toBe(true)
})
