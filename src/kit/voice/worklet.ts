// Runs in the thread of the sound: cuts the microphone into frames and plays those of the others.

declare const sampleRate: number
declare const currentTime: number
declare class AudioWorkletProcessor {
  readonly port: MessagePort
}
declare const registerProcessor: (name: string, processor: new () => AudioWorkletProcessor) => void

const voiceRate = 16_000
/** 20 ms */
const frameLength = 320
/** A voice waits for that much sound, so that the next frame may come late. */
const reserve = 3 * frameLength
/** Samples of a voice for each one of the output. */
const step = voiceRate / sampleRate

class Voice {
  private readonly frames: Int16Array[] = []
  /** Where it plays, in samples after the start of the first frame. */
  private at = 0
  private isPlaying = false
  private hasNews = true
  /** The least that lay ready since the last `tidy`. */
  private spare = Infinity

  private get ready() {
    return this.frames.length * frameLength - this.at
  }

  take(frame: Int16Array) {
    this.frames.push(frame)
    this.hasNews = true
  }

  mixInto(output: Float32Array) {
    this.isPlaying ||= this.ready >= reserve
    for (let i = 0; i < output.length && this.isPlaying; i++) {
      const sample = Math.floor(this.at)
      const here = this.sample(sample)
      output[i] += here + (this.sample(sample + 1) - here) * (this.at - sample)
      this.at += step
      // The next one needs the sample behind it too.
      this.isPlaying = this.ready >= 2
    }
    if (this.isPlaying) this.spare = Math.min(this.spare, this.ready)
    this.forget()
  }

  /** Catches up on what was never needed; false when the speaker has fallen silent. */
  tidy() {
    if (this.spare < Infinity) this.at += Math.max(Math.floor(this.spare - reserve), 0)
    this.spare = Infinity
    this.forget()
    const { hasNews } = this
    this.hasNews = false
    return hasNews
  }

  private sample(index: number) {
    return this.frames[Math.floor(index / frameLength)][index % frameLength] / 0x8000
  }

  private forget() {
    for (; this.at >= frameLength; this.at -= frameLength) this.frames.shift()
  }
}

export class Radio extends AudioWorkletProcessor {
  private readonly voices = new Map<number, Voice>()
  private tidiedAt = 0

  private readonly frame = new Int16Array(frameLength)
  private filled = 0
  /** Input that becomes the next sample: its sum, its length, and the part of a sample it makes. */
  private sum = 0
  private count = 0
  private part = 0

  constructor() {
    super()
    this.port.onmessage = ({ data }: MessageEvent<{ uid: number; frame: Int16Array }>) => {
      const voice = this.voices.get(data.uid) ?? new Voice()
      this.voices.set(data.uid, voice)
      voice.take(data.frame)
    }
  }

  process([[microphone]]: Float32Array[][], [[speaker]]: Float32Array[][]) {
    if (microphone) this.record(microphone)
    for (const voice of this.voices.values()) voice.mixInto(speaker)
    if (currentTime - this.tidiedAt >= 1) {
      this.tidiedAt = currentTime
      for (const [uid, voice] of this.voices) if (!voice.tidy()) this.voices.delete(uid)
    }
    return true
  }

  private record(input: Float32Array) {
    for (const sample of input) {
      this.sum += sample
      this.count += 1
      this.part += step
      if (this.part < 1) continue
      const mean = Math.min(Math.max(this.sum / this.count, -1), 1)
      this.frame[this.filled++] = mean * 0x7fff
      this.part -= 1
      this.sum = this.count = 0
      if (this.filled < frameLength) continue
      this.port.postMessage(this.frame)
      this.filled = 0
    }
  }
}

registerProcessor('radio', Radio)
