import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { enterTestRoom, signIn, startStage, toasted } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

/** Frequency of the browser's simulated microphone in Hz. It beeps twice a second. */
const beep = 400

/**
 * Runs in the page. Defines `pitch()`, which returns the loudest frequency of the last 0.7 seconds
 * in Hz, and `outputState()`, which returns the state of the page's audio, e.g. "suspended".
 */
const listenToOutput = () => {
  const { connect } = AudioNode.prototype
  AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
    if (to[0] instanceof AudioDestinationNode) {
      const analyser = new AnalyserNode(this.context, { fftSize: 32768, smoothingTimeConstant: 0 })
      Reflect.apply(connect, this, [analyser])
      const levels = new Float32Array(analyser.frequencyBinCount)
      const pitch = () => {
        analyser.getFloatFrequencyData(levels)
        const loudest = Math.max(...levels)
        return (levels.indexOf(loudest) * this.context.sampleRate) / analyser.fftSize
      }
      Object.assign(globalThis, { pitch, outputState: () => this.context.state })
    }
    return Reflect.apply(connect, this, to)
  } as typeof connect
}

/** Runs in the page. `ring()` and `hangUp()` simulate a phone call as pages on iPhones see it. */
const simulatePhoneCalls = () => {
  const contexts = new Set<BaseAudioContext>()
  const tracks = new Set<MediaStreamTrack>()
  let isCalled = false
  const state = Object.getOwnPropertyDescriptor(BaseAudioContext.prototype, 'state')!
  Object.defineProperty(BaseAudioContext.prototype, 'state', {
    get(this: BaseAudioContext) {
      contexts.add(this)
      return isCalled ? 'interrupted' : Reflect.apply(state.get!, this, [])
    },
  })
  const { getUserMedia } = MediaDevices.prototype
  MediaDevices.prototype.getUserMedia = async function (wish) {
    if (isCalled) throw new DOMException('The phone call uses the microphone', 'NotReadableError')
    const stream = await Reflect.apply(getUserMedia, this, [wish])
    for (const track of stream.getTracks()) tracks.add(track)
    return stream
  }
  const setCalled = (called: boolean) => {
    isCalled = called
    for (const context of contexts) context.dispatchEvent(new Event('statechange'))
  }
  const setMuted = (track: MediaStreamTrack, muted: boolean) => {
    Object.defineProperty(track, 'muted', { value: muted, configurable: true })
    track.dispatchEvent(new Event(muted ? 'mute' : 'unmute'))
  }
  Object.assign(globalThis, {
    ring(event?: 'mute' | 'ended') {
      for (const track of tracks) {
        // Even if an `unmute` event follows the call, the microphone stays silent.
        track.enabled = false
        if (event === 'ended') {
          track.stop()
          track.dispatchEvent(new Event('ended'))
        } else if (event) setMuted(track, true)
      }
      setCalled(true)
    },
    hangUp() {
      for (const track of tracks) setMuted(track, false)
      tracks.clear()
      setCalled(false)
    },
  })
}

const hearsBeep = async (page: Page) => Math.abs(Number(await page.evaluate('pitch()')) - beep) < 20

/** Opens the app for a player who listens. The test can call `pitch()` in its page. */
const openListener = async (number: string) => {
  const { page } = await stage.phone('#/pages/users/login/index')
  // Do this before the first tap, which starts the page's audio.
  await page.evaluate(listenToOutput)
  await signIn(page, number)
  await page.getByText('知道了').click()
  return page
}

/** Waits for silence and checks it again later: it could be a gap between two beeps. */
const expectSilence = async (listener: Page) => {
  await expect.poll(() => hearsBeep(listener), { timeout: 20_000 }).toBe(false)
  await listener.waitForTimeout(1500)
  expect(await hearsBeep(listener)).toBe(false)
}

test('a player is heard until the microphone is closed, or the player leaves or is removed', async () => {
  const listener = await openListener('13800000001')
  const listeners = await enterTestRoom(listener)
  const speaker = await stage.player('13800000002')
  let speakers = await enterTestRoom(speaker)

  const heardUntil = async (end: () => Promise<void>) => {
    await speakers.getByRole('button', { name: '点击发言' }).click()
    await expect.poll(() => hearsBeep(listener), { timeout: 60_000 }).toBe(true)
    await end()
    await expectSilence(listener)
  }

  await heardUntil(() => speakers.getByRole('button', { name: '发言中' }).click())
  await heardUntil(() => speakers.getByRole('button', { name: '返回' }).click())
  speakers = await enterTestRoom(speaker)
  await heardUntil(async () => {
    await listeners.locator('.seats .avatar').nth(1).click()
    const kick = listeners.getByRole('button', { name: '踢出' })
    await toasted(speaker, '您已被踢出房间', () => kick.click())
  })
})

test('voices are heard again after a phone call, and after the listener leaves and returns', async () => {
  const listener = await openListener('13800000003')
  const listeners = await enterTestRoom(listener)
  const speaker = await stage.player('13800000004')
  await speaker.evaluate(simulatePhoneCalls)
  const speakers = await enterTestRoom(speaker)
  const closed = speakers.getByRole('button', { name: '点击发言' })
  const open = speakers.getByRole('button', { name: '发言中' })
  const expectBeep = () => expect.poll(() => hearsBeep(listener), { timeout: 60_000 }).toBe(true)

  await closed.click()
  for (const event of ['"mute"', '"ended"', '']) {
    await expectBeep()
    await speaker.evaluate(`ring(${event})`)
    await expectSilence(listener)
    expect(await open.isVisible()).toBe(true)
    await speaker.evaluate('hangUp()')
  }
  await expectBeep()
  await speaker.evaluate('ring("mute")')
  await open.click()
  await speaker.evaluate('hangUp()')
  await expectSilence(listener)

  await listeners.getByRole('button', { name: '返回' }).click()
  await expect.poll(() => listener.evaluate('outputState()'), { timeout: 30_000 }).toBe('suspended')
  await enterTestRoom(listener)
  await closed.click()
  await expectBeep()
})
