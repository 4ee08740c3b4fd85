import { afterEach, expect, it, vi } from 'vitest'

class FakeNode extends EventTarget {
  gain = { value: 1 }
  connect = (next: unknown) => next
  start = () => this.dispatchEvent(new Event('ended'))
  stop = () => {}
}

afterEach(() => {
  vi.unstubAllGlobals()
  vi.resetModules()
})

it('a device that refuses the speaker is woken by the next tap', async () => {
  const context = {
    state: 'suspended',
    resume: vi.fn(() => Promise.reject(new DOMException('', 'InvalidStateError'))),
  }
  vi.stubGlobal('AudioContext', function () {
    return context
  })
  vi.stubGlobal('DynamicsCompressorNode', FakeNode)
  const { wakeSound } = await import('./sound')
  expect(await wakeSound()).toBe(false)
  globalThis.dispatchEvent(new Event('pointerdown'))
  expect(context.resume).toHaveBeenCalledTimes(2)
})

it.each([
  [200, 'running', 1, 'ended'],
  // how an iPhone answers with a sound that it has itself
  [0, 'running', 1, 'ended'],
  [404, 'running', 1, 'failed'],
  // before the first tap on a page: music begins with it, a cue would come too late
  [200, 'suspended', 1, 'failed'],
  [200, 'suspended', Infinity, 'ended'],
])('a sound (status %i, speaker %s) that plays %d times has %s', async (...row) => {
  const [status, state, times, end] = row
  vi.spyOn(console, 'warn').mockReturnValue()
  const context = {
    state,
    resume: () => new Promise(() => {}),
    decodeAudioData: async () => ({ duration: 1 }),
  }
  vi.stubGlobal('AudioContext', function () {
    return context
  })
  for (const name of ['DynamicsCompressor', 'Gain', 'StereoPanner', 'AudioBufferSource']) {
    vi.stubGlobal(`${name}Node`, FakeNode)
  }
  const reply = { status, ok: status === 200, arrayBuffer: async () => new ArrayBuffer(0) }
  vi.stubGlobal('fetch', async () => reply)
  const { playSound } = await import('./sound')
  expect(await playSound(`/static/${status}.mp3`, { times }).done).toBe(end)
})
