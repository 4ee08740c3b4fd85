// Runs in the audio thread. Cuts the microphone's sound into frames, and plays received frames.

declare const sampleRate: number
declare const currentTime: number
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare const registerProcessor: (name: string, processor: new () => AudioWorkletProcessor) => void

const voiceRate = 16_000
/** Number of samples in a frame of 20 ms. */
const frameLength = 320
/** Number of samples to collect before a voice plays: a reserve in case the next frame is late. */
const bufferLength = 3 * frameLength
/** Number of voice samples that last as long as one sample of the output or the microphone. */
const step = voiceRate / sampleRate

class Voice {
  private readonly frames: Int16Array[] = []
  /** Playing position, in samples from the start of the first frame. */
  private position = 0
  private isPlaying = false
  private hasNewFrames = true
  /** Lowest number of samples that were waiting to play since the last call of `skipExcess`. */
  private leastReady = Infinity

  private get ready() {
    return this.frames.length * frameLength - this.position
  }

  addFrame(frame: Int16Array) {
    this.frames.push(frame)
    this.hasNewFrames = true
  }

  mixInto(output: Float32Array) {
    this.isPlaying ||= this.ready >= bufferLength
    for (let i = 0; i < output.length && this.isPlaying; i++) {
      const sample = Math.floor(this.position)
      const here = this.sample(sample)
      output[i] += here + (this.sample(sample + 1) - here) * (this.position - sample)
      this.position += step
      // Each output sample is calculated from two samples of the voice, so two must be ready.
      this.isPlaying = this.ready >= 2
    }
    if (this.isPlaying) this.leastReady = Math.min(this.leastReady, this.ready)
    this.dropPlayedFrames()
  }

  /**
   * Reduces the delay: skips sound if more than `bufferLength` samples were waiting all the time.
   * Returns false if no frames have arrived since the last call.
   */
  skipExcess() {
    if (this.leastReady < Infinity)
      this.position += Math.max(Math.floor(this.leastReady - bufferLength), 0)
    this.leastReady = Infinity
    this.dropPlayedFrames()
    const { hasNewFrames } = this
    this.hasNewFrames = false
    return hasNewFrames
  }

  private sample(index: number) {
    return this.frames[Math.floor(index / frameLength)][index % frameLength] / 0x8000
  }

  private dropPlayedFrames() {
    for (; this.position >= frameLength; this.position -= frameLength) this.frames.shift()
  }
}

export class VoiceProcessor extends AudioWorkletProcessor {
  private readonly voices = new Map<number, Voice>()
  private cleanedAt = 0

  private readonly frame = new Int16Array(frameLength)
  private filled = 0
  /**
   * The mean of several microphone samples becomes one sample of the frame. Sum and number of these
   * microphone samples, and the completed part of the frame's sample, from 0 to 1.
   */
  private sum = 0
  private count = 0
  private sampleProgress = 0

  constructor() {
    super()
    this.port.onmessage = ({ data }: MessageEvent<{ uid: number; frame: Int16Array }>) => {
      const voice = this.voices.get(data.uid) ?? new Voice()
      this.voices.set(data.uid, voice)
      voice.addFrame(data.frame)
    }
  }

  process([[microphone]]: Float32Array[][], [[speaker]]: Float32Array[][]) {
    if (microphone) this.record(microphone)
    for (const voice of this.voices.values()) voice.mixInto(speaker)
    if (currentTime - this.cleanedAt >= 1) {
      this.cleanedAt = currentTime
      for (const [uid, voice] of this.voices) if (!voice.skipExcess()) this.voices.delete(uid)
    }
    return true
  }

  private record(input: Float32Array) {
    for (const sample of input) {
      this.sum += sample
      this.count += 1
      this.sampleProgress += step
      if (this.sampleProgress < 1) continue
      const mean = Math.min(Math.max(this.sum / this.count, -1), 1)
      this.frame[this.filled++] = mean * 0x7fff
      this.sampleProgress -= 1
      this.sum = this.count = 0
      if (this.filled < frameLength) continue
      this.port.postMessage(this.frame)
      this.filled = 0
    }
  }
}

registerProcessor('voices', VoiceProcessor)
