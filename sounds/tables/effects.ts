/*
 * Composes the sounds that are not speech from the waves in `synth.ts`. Longer pieces are mixed
 * first, then a table gives each sound its path and length, and the export turns the rows into
 * `Sound` objects for `make.ts`. The length in the table decides where a file ends, even if a note
 * is still ringing. Mixed waves are simply added up; `wav` limits the sum to between -3 and 3.
 */
import type { Sound } from '../sound'
import { glide, scaled, melody, mix, noise, tone, wav, type Wave } from '../synth'

/**
 * A note every 1.5 seconds that rings for 3, so neighbouring notes overlap. Eight steps fill 12
 * seconds, the length of `god_bgm`; the last note starts at 10.5 and is cut off there.
 */
const slow = { base: 110, beat: 1.5, ring: 3 }

/** The night music is quiet and dark, because the app repeats it for minutes. */
const nightMusic = mix(
  melody([0, -4, 3, -2, 0, -4, 5, -5], slow),
  scaled(0.6, melody([7, 3, 10, 5, 7, 3, 12, 2], slow)),
  scaled(
    0.35,
    melody([12, null, 15, null, 19, 15, null, null, 10, null, 14, null, 17, 14, null, null], {
      base: 220,
      beat: 0.75,
      ring: 2,
    }),
  ),
)

/**
 * The last high note starts at 20 * 0.25 = 5 seconds. The last bass note starts at 4 and rings
 * until 6, the length in the table.
 */
const dealMusic = mix(
  melody([0, 7, 12, 7, 3, 10, 15, 10, 5, 12, 17, 12, 7, 14, 19, 14, 0, 7, 12, 7, 12], {
    base: 220,
    beat: 0.25,
  }),
  melody([0, 3, 5, 7, 0], { base: 110, beat: 1, ring: 2 }),
)

/**
 * Bass and tune both fill 8 seconds: 16 steps of 0.5 and 32 steps of 0.25.
 */
const saloonMusic = mix(
  melody([0, 7, 0, 7, 5, 12, 5, 12, 7, 14, 7, 14, 0, 7, 4, 2], { base: 98, beat: 0.5, ring: 0.5 }),
  scaled(
    0.5,
    melody(
      [12, 16, 19, 16, 21, 19, 16, null, 17, 21, 24, 21, 19, 17, 14, null].concat([
        19,
        23,
        26,
        23,
        24,
        23,
        19,
        null,
        16,
        19,
        16,
        14,
        12,
        null,
        12,
        null,
      ]),
      { base: 196, beat: 0.25, ring: 0.4 },
    ),
  ),
)

/**
 * The two remainders repeat together only after 12 chirps, so these nine all differ: the first
 * rises from 2600 to 3600 Hz, the third stays at 3200.
 */
const birds = mix(
  ...[0, 0.14, 0.28, 0.9, 1.02, 1.6, 1.72, 1.84, 1.96].map((start, i) =>
    glide(2600 + 300 * (i % 3), 3600 - 200 * (i % 4), 0.1, start),
  ),
)

/**
 * The thump starts at 0.3 seconds. In `kill_fail_bgm`, three pauses of 0.2 hold the tune back
 * until 0.6.
 */
const knife = mix(glide(900, 3200, 0.25), scaled(0.5, noise(0.25)), glide(160, 50, 0.5, 0.3))

/** Path, length in seconds and wave of each sound. */
const effects: readonly [string, number, Wave][] = [
  ['common/clickSound', 0.14, mix(tone(784, 0.08), tone(1175, 0.08, 0.04))],
  ['common/selectSound', 0.2, mix(tone(659, 0.1), tone(988, 0.12, 0.07))],
  [
    'common/taskVoteSound',
    0.35,
    mix(noise(0.06, 0, 3), tone(523, 0.2, 0.05), tone(784, 0.2, 0.12)),
  ],

  ['gameMusic/fapai', 6, dealMusic],
  ['gameMusic/god_bgm', 12, nightMusic],
  ['gameMusic/god_sure_bgm', 1.6, melody([0, 7, 12, 16, 19], { base: 523, beat: 0.14, ring: 0.9 })],
  [
    'gameMusic/task_success_bgm',
    1.8,
    melody([0, 4, 7, null, 7, 12], { base: 392, beat: 0.15, ring: 0.9 }),
  ],
  [
    'gameMusic/task_fail_bgm',
    1.8,
    melody([7, 6, 3, null, 0], { base: 196, beat: 0.22, ring: 0.9 }),
  ],
  [
    'gameMusic/kill_fail_bgm',
    1.8,
    mix(knife, melody([null, null, null, 0, 4, 7, 12], { base: 392, beat: 0.2 })),
  ],
  ['gameMusic/assassinate', 1.2, knife],
  ['gameMusic/dd', 0.9, mix(tone(784, 0.4), tone(622, 0.6, 0.25))],

  ['gamecMusic/xiaoniao', 2.1, birds],

  ['gamehMusic/pzBg', 8, saloonMusic],
  // Card game: a card is dealt, the revolver loads, a heart beats, the trigger clicks, a shot.
  ['gamehMusic/fps', 0.2, noise(0.18, 0, 2)],
  [
    'gamehMusic/zdst',
    1.2,
    mix(...[0, 0.12, 0.24, 0.36, 0.48, 0.6, 0.95].map((start) => noise(0.06, start, 2))),
  ],
  ['gamehMusic/td', 0.9, mix(glide(90, 45, 0.2), glide(75, 40, 0.25, 0.28))],
  ['gamehMusic/pdcg', 0.5, mix(noise(0.04, 0, 2), noise(0.08, 0.2, 3), tone(190, 0.1, 0.2))],
  ['gamehMusic/tt', 1.2, mix(scaled(2, noise(0.9, 0, 4)), scaled(2, glide(140, 40, 0.5)))],
]

export const effectSounds: Sound[] = effects.map(([path, seconds, wave]) => ({
  path,
  // The samples are computed only when `make.ts` calls this, so a filtered run skips the other
  // sounds.
  wav: () => wav(wave, seconds),
}))
