/** Returns the amplitude of a sound, about -1 to 1, at a time in seconds. */
export type Wave = (second: number) => number

const rate = 16_000

const envelope = (t: number, length: number) =>
  t < 0 || t > length ? 0 : Math.min(1, t * 200) * Math.exp((-4 * t) / length)

/** A note that fades out, as on a plucked string. */
export const tone =
  (frequency: number, length: number, start = 0): Wave =>
  (second) => {
    const t = second - start
    const turn = 2 * Math.PI * frequency * t
    return envelope(t, length) * (Math.sin(turn) + 0.3 * Math.sin(2 * turn))
  }

/** A note that glides from one pitch to another: chirps, thumps, whistles. */
export const glide =
  (from: number, to: number, length: number, start = 0): Wave =>
  (second) => {
    const t = second - start
    return (
      envelope(t, length) * Math.sin(2 * Math.PI * (from * t + ((to - from) * t * t) / 2 / length))
    )
  }

/** Noise for rustling, clicks and bangs. A higher `dullness` makes it deeper. */
export const noise =
  (length: number, start = 0, dullness = 1): Wave =>
  (second) => {
    const t = second - start
    const step = Math.floor((t * rate) / dullness)
    const random = Math.sin(step * 12.9898) * 43758.5453
    return envelope(t, length) * (2 * (random - Math.floor(random)) - 1)
  }

export const scaled =
  (volume: number, wave: Wave): Wave =>
  (second) =>
    volume * wave(second)

export const mix =
  (...waves: readonly Wave[]): Wave =>
  (second) =>
    waves.reduce((sum, wave) => sum + wave(second), 0)

/** Plays a note every `beat` seconds: semitones above `base` (in Hz), or `null` for a pause. */
export const melody = (
  steps: readonly (number | null)[],
  { base = 440, beat = 0.25, ring = 0.5 } = {},
): Wave =>
  mix(
    ...steps.flatMap((step, i) =>
      step === null ? [] : tone(base * 2 ** (step / 12), ring, i * beat),
    ),
  )

export const wav = (wave: Wave, seconds: number): Buffer => {
  const samples = Math.round(rate * seconds)
  const file = Buffer.alloc(44 + 2 * samples)
  file.write('RIFF')
  file.writeUInt32LE(36 + 2 * samples, 4)
  file.write('WAVEfmt ', 8)
  file.writeUInt32LE(16, 16)
  file.writeUInt16LE(1, 20)
  file.writeUInt16LE(1, 22)
  file.writeUInt32LE(rate, 24)
  file.writeUInt32LE(2 * rate, 28)
  file.writeUInt16LE(2, 32)
  file.writeUInt16LE(16, 34)
  file.write('data', 36)
  file.writeUInt32LE(2 * samples, 40)
  for (let i = 0; i < samples; i += 1)
    file.writeInt16LE(Math.round(9000 * Math.max(-3, Math.min(3, wave(i / rate)))), 44 + 2 * i)
  return file
}
