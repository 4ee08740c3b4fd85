import type { Page } from 'playwright-core'
import { afterAll, expect, test } from 'vitest'
import { enterTestRoom, signIn, startStage, toasted } from './browser'

const stage = await startStage()
afterAll(() => stage.close())

/** Hz; the browser's fake microphone beeps twice a second. */
const beep = 400

/** Lets `pitch()` tell the loudest frequency that the page has played in the last 0.7 seconds. */
const listenToOutput = () => {
  const { connect } = AudioNode.prototype
  AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
    if (to[0] instanceof AudioDestinationNode) {
      const ear = new AnalyserNode(this.context, { fftSize: 32768, smoothingTimeConstant: 0 })
      Reflect.apply(connect, this, [ear])
      const levels = new Float32Array(ear.frequencyBinCount)
      const pitch = () => {
        ear.getFloatFrequencyData(levels)
        const loudest = Math.max(...levels)
        return (levels.indexOf(loudest) * this.context.sampleRate) / ear.fftSize
      }
      Object.assign(globalThis, { pitch })
    }
    return Reflect.apply(connect, this, to)
  } as typeof connect
}

const hearsBeep = async (page: Page) => Math.abs(Number(await page.evaluate('pitch()')) - beep) < 20

test('a player is heard until he closes his microphone, leaves or is removed', async () => {
  const { page: listener } = await stage.phone('#/pages/users/login/index')
  // Before the first tap, which opens the page's sound.
  await listener.evaluate(listenToOutput)
  await signIn(listener, '13800000001')
  await listener.getByText('知道了').click()
  const listeners = await enterTestRoom(listener)
  const speaker = await stage.player('13800000002')
  let speakers = await enterTestRoom(speaker)

  const heardUntil = async (end: () => Promise<void>) => {
    await speakers.getByRole('button', { name: '点击发言' }).click()
    await expect.poll(() => hearsBeep(listener), { timeout: 60_000 }).toBe(true)
    await end()
    await expect.poll(() => hearsBeep(listener), { timeout: 20_000 }).toBe(false)
    // A single gap between two beeps would not count.
    await listener.waitForTimeout(1500)
    expect(await hearsBeep(listener)).toBe(false)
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
