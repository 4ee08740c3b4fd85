/*
 * Plays frames through a `VoiceProcessor` outside the audio thread, with stubs for that thread's
 * globals. Each frame is filled with its own number, so the output tells which frame is playing
 * and how far playback lags.
 */
import { beforeAll, expect, test, vi } from 'vitest'

let VoiceProcessor: typeof import('./worklet').VoiceProcessor

beforeAll(async () => {
  // Equal to the voice rate, so one frame fills one output block. Must be set before the import,
  // because the module calculates `step` while loading.
  vi.stubGlobal('sampleRate', 16_000)
  vi.stubGlobal('currentTime', 0)
  vi.stubGlobal(
    'AudioWorkletProcessor',
    class {
      port = {}
    },
  )
  vi.stubGlobal('registerProcessor', () => {})
  ;({ VoiceProcessor } = await import('./worklet'))
})

/** Simulates playing one speaker's voice: `take` receives frames, numbered from 1. */
const createProcessor = () => {
  const processor = new VoiceProcessor()
  let sent = 0
  let time = 0
  return {
    take(count: number) {
      for (let i = 0; i < count; i++)
        processor.port.onmessage!({
          data: { uid: 7, frame: new Int16Array(320).fill(++sent) },
        } as MessageEvent)
    },
    /** Plays 20 ms. Returns the number of the frame that was played last; 0 = silence. */
    play() {
      const output = new Float32Array(320)
      vi.stubGlobal('currentTime', (time += 0.02))
      processor.process([[]], [[output]])
      return Math.round(output[300] * 0x8000)
    },
  }
}

test('a voice starts when 60 ms of it are ready, and again after a gap', () => {
  const processor = createProcessor()
  // The third frame makes 960 samples ready, which starts playback. One sample of frame 3 is left
  // over at the gap, so 321 and 641 are too few, and 961 starts it again.
  const played = [2, 1, 0, 0, 0, 0, 1, 1, 1].map((count) => {
    processor.take(count)
    return processor.play()
  })
  expect(played).toEqual([0, 1, 2, 3, 0, 0, 0, 0, 4])
})

test('if many frames of a voice arrive at once, playback skips the excess sound', () => {
  const processor = createProcessor()
  processor.take(30)
  let last = 0
  for (let i = 0; i < 150; i++) {
    processor.take(1)
    last = processor.play()
  }
  // Of the 180 frames sent, at most 3 (60 ms) may still be waiting.
  expect(180 - last).toBeLessThanOrEqual(3)
})
