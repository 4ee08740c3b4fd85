import { createHash } from 'node:crypto'

const rate = 16_000

type Wave = (second: number) => number

/** Numbers from 0 to 1 that are always the same for one name. */
function chance(name: string): () => number {
  const bytes = createHash('sha256').update(name).digest()
  let index = 0
  return () => (bytes[index++ % bytes.length] ?? 0) / 256
}

const tone =
  (frequency: number, length: number, start = 0): Wave =>
  (second) => {
    const t = second - start
    if (t < 0 || t > length) return 0
    const fade = Math.min(1, t * 200) * Math.exp((-4 * t) / length)
    return (
      fade * (Math.sin(2 * Math.PI * frequency * t) + 0.3 * Math.sin(4 * Math.PI * frequency * t))
    )
  }

const mix =
  (waves: readonly Wave[]): Wave =>
  (second) =>
    waves.reduce((sum, wave) => sum + wave(second), 0)

const scale = [0, 3, 5, 7, 10, 12, 15, 17]
const note = (step: number, base = 220): number =>
  base * 2 ** ((scale[step % scale.length] ?? 0) / 12)

/** Plucked notes over a slow chord; it loops. */
function music(random: () => number): [Wave, number] {
  const steps = Array.from({ length: 16 }, (_, i) =>
    tone(note(Math.floor(random() * 8)), 0.9, i * 0.375),
  )
  const chord = [0, 2, 3].map((step) => tone(note(step, 110), 6))
  return [mix([...steps, ...chord]), 6]
}

function blip(random: () => number): [Wave, number] {
  const base = note(Math.floor(random() * 8), 660)
  return [mix([tone(base, 0.09), tone(base * 1.5, 0.09, 0.05)]), 0.16]
}

const vowels = [
  [800, 1200],
  [500, 1800],
  [300, 2200],
  [500, 900],
  [350, 700],
] as const

/** A few sung syllables, each a vowel on a gliding pitch: a voice without words. */
function voice(random: () => number): [Wave, number] {
  const syllable = 0.21
  const pitch = 110 + 120 * random()
  const syllables = Array.from({ length: 3 + Math.floor(random() * 4) }, () => ({
    formants: vowels[Math.floor(random() * vowels.length)] ?? vowels[0],
    from: pitch * (0.85 + 0.4 * random()),
    to: pitch * (0.85 + 0.4 * random()),
  }))
  const wave: Wave = (second) => {
    const at = second / syllable
    const part = syllables[Math.floor(at)]
    if (!part) return 0
    const t = (at % 1) * syllable
    const glide = part.from + ((part.to - part.from) * t) / syllable / 2
    let sum = 0
    for (let harmonic = 1; harmonic <= 16; harmonic += 1) {
      const frequency = harmonic * glide
      const loud = part.formants.reduce(
        (max, f) => Math.max(max, Math.exp(-(((frequency - f) / 200) ** 2))),
        0.03,
      )
      sum += (loud / Math.sqrt(harmonic)) * Math.sin(2 * Math.PI * frequency * t)
    }
    return sum * Math.sin(Math.PI * (at % 1)) ** 0.5
  }
  return [wave, syllable * syllables.length]
}

function wav(wave: Wave, seconds: number): Buffer {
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

/** A short clip of its own for every name. Players go by the content, so any extension will do. */
export function sound(category: string, name: string): Buffer {
  const random = chance(name)
  if (/bgm|fapai|pzbg|night/i.test(name)) return wav(...music(random))
  return wav(...(category === 'common' || name.startsWith('dd') ? blip(random) : voice(random)))
}
