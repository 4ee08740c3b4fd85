/*
 * Builds a small SVGA file by hand, as a compressed protocol buffer message, and checks what
 * readMovie makes of it. The later tests cut this file short or append data to its unpacked form,
 * and expect an error.
 */
import { unzlibSync, zlibSync } from 'fflate'
import { expect, test } from 'vitest'
import { readMovie } from './movie'

type Value = string | readonly Field[] | number
type Field = readonly [id: number, value: Value]

/** Encodes a short protocol buffer message: integers below 128 as such, other numbers as floats. */
const message = (fields: readonly Field[]): number[] =>
  fields.flatMap(([id, value]) => {
    if (typeof value !== 'number') {
      const body = typeof value === 'string' ? [...Buffer.from(value)] : message(value)
      // The tag is the id times 8 plus the wire type. For example, [1, 'rose'] becomes 10, 4 and
      // the four letters. The length takes a single byte, so a body must stay below 128 bytes.
      return [id * 8 + 2, body.length, ...body]
    }
    if (Number.isInteger(value)) return [id * 8, value]
    return [id * 8 + 5, ...new Uint8Array(new Float32Array([value]).buffer)]
  })

/**
 * Makes a frame with alpha 0.5 and a scale of 1.5. The transform fields left out here are read as
 * 0.
 */
const frame = (...shapes: Field[]): Field => [
  2,
  [
    [1, 0.5],
    [
      3,
      [
        [1, 1.5],
        [4, 1.5],
      ],
    ],
    ...shapes,
  ],
]
const ellipse: Field = [
  5,
  [
    [1, 2],
    [
      4,
      [
        [1, 2],
        [2, 2],
        [3, 1],
        [4, 1],
      ],
    ],
  ],
]
/**
 * Shape type 3 stands for the shapes of the frame before.
 */
const asBefore: Field = [5, [[1, 3]]]

const file = zlibSync(
  new Uint8Array(
    message([
      [
        2,
        [
          [1, 7.5],
          [2, 7.5],
          [3, 60],
          [4, 2],
        ],
      ],
      [
        3,
        [
          [1, 'rose'],
          [2, 'picture'],
        ],
      ],
      [
        3,
        [
          [1, 'tune'],
          [2, 'ID3'],
        ],
      ],
      [4, [[1, 'rose'], [3, 'hole.matte'], frame(), [2, []]]],
      [4, [[1, 'hole.matte'], frame(ellipse), frame(asBefore)]],
      [
        5,
        [
          [1, 'tune'],
          [2, 1],
        ],
      ],
    ]),
  ),
) as Uint8Array<ArrayBuffer>

test('masks and sounds of an animation are separate from its pictures', async () => {
  const movie = readMovie(file)
  expect(movie).toMatchObject({ width: 7.5, fps: 60, frames: 2 })
  expect([...movie.images.keys()]).toEqual(['rose'])
  // The sound has no end frame in the file, so it ends with the movie, at 2.
  expect(movie.sounds).toMatchObject([{ startFrame: 1, endFrame: 2, from: 0 }])
  expect(await movie.sounds[0].file.text()).toBe('ID3')

  const [rose, ...others] = movie.sprites
  expect(others).toEqual([])
  // The second frame has no fields, so its alpha is 0 and it counts as invisible.
  expect(rose.frames).toMatchObject([{ transform: [1.5, 0, 0, 1.5, 0, 0] }, undefined])
  const [first, second] = rose.mask!.frames
  expect(first!.shapes[0].path).toContain('a1 1')
  // The mask's second frame reuses the very same array instead of a copy.
  expect(second!.shapes).toBe(first!.shapes)
})

test('an incomplete file is rejected', () => {
  for (const length of [0, 2, 20, file.length - 8]) {
    expect(() => readMovie(file.slice(0, length))).toThrow()
  }
})

// The first case adds a field of 40,000,000 bytes, more than the 32 MiB allowed. The second adds
// 5,000,000 / 2 = 2,500,000 empty fields, more than the limit of 2,000,000, though its size is
// allowed.
test.each([
  [
    'its unpacked size',
    Buffer.concat([Buffer.from([0x7a, 0x80, 0xb4, 0x89, 0x13]), Buffer.alloc(40e6)]),
  ],
  ['its number of fields', Buffer.alloc(5e6, Buffer.from([0x22, 0]))],
])('a small file that would use up the memory by %s is rejected', (_, rest) => {
  const whole = zlibSync(Buffer.concat([unzlibSync(file), rest])) as Uint8Array<ArrayBuffer>
  expect(whole.length).toBeLessThan(100_000)
  expect(() => readMovie(whole)).toThrow()
})
