import { deflateSync } from 'node:zlib'

type Field = readonly [id: number, value: number | string | Buffer | readonly Field[], kind?: 'int']

function varint(value: number): Buffer {
  const bytes: number[] = []
  for (; value > 127; value >>>= 7) bytes.push((value & 127) | 128)
  return Buffer.from([...bytes, value])
}

/** Protocol-buffer message of these fields; plain numbers are floats. */
function message(fields: readonly Field[]): Buffer {
  return Buffer.concat(
    fields.flatMap(([id, value, kind]) => {
      if (kind === 'int') return [varint(id << 3), varint(value as number)]
      if (typeof value === 'number') {
        const float = Buffer.alloc(4)
        float.writeFloatLE(value)
        return [varint((id << 3) | 5), float]
      }
      const body =
        typeof value === 'string'
          ? Buffer.from(value)
          : Buffer.isBuffer(value)
            ? value
            : message(value as readonly Field[])
      return [varint((id << 3) | 2), varint(body.length), body]
    }),
  )
}

const side = 750
const frames = 60

interface Pose {
  readonly x: number
  readonly y: number
  readonly scale: number
  readonly alpha: number
}

/** `size` is the picture's; the pose places its centre. */
const frame = (size: number, { x, y, scale, alpha }: Pose): Field => [
  2,
  [
    [1, alpha],
    [
      2,
      [
        [1, 0],
        [2, 0],
        [3, size],
        [4, size],
      ],
    ],
    [
      3,
      [
        [1, scale],
        [2, 0],
        [3, 0],
        [4, scale],
        [5, x - (size * scale) / 2],
        [6, y - (size * scale) / 2],
      ],
    ],
  ],
]

const sprite = (image: string, size: number, pose: (t: number) => Pose): Field => [
  4,
  [[1, image], ...Array.from({ length: frames }, (_, i) => frame(size, pose(i / (frames - 1))))],
]

/** The gift springs up in the middle while sparks fly off. */
export function animation(
  gift: Buffer,
  giftSize: number,
  spark: Buffer,
  sparkSize: number,
): Buffer {
  const fade = (t: number): number => Math.min(1, t * 8, (1 - t) * 5)
  const centre = side / 2
  const sparks = Array.from({ length: 12 }, (_, i) =>
    sprite('spark', sparkSize, (t) => {
      const angle = (i / 12) * 2 * Math.PI + t
      const way = 330 * Math.min(1, 1.6 * t) ** 0.5
      return {
        x: centre + way * Math.cos(angle),
        y: centre + way * Math.sin(angle),
        scale: 0.6 + 0.4 * Math.sin(9 * t + i),
        alpha: fade(t) * (1 - 0.6 * t),
      }
    }),
  )
  const hero = sprite('gift', giftSize, (t) => ({
    x: centre,
    y: centre - 20 * Math.sin(6 * t),
    scale: 1.25 * (1 - Math.exp(-9 * t) * Math.cos(18 * t)),
    alpha: fade(t),
  }))
  return deflateSync(
    message([
      [1, '2.0.0'],
      [
        2,
        [
          [1, side],
          [2, side],
          [3, 20, 'int'],
          [4, frames, 'int'],
        ],
      ],
      [
        3,
        [
          [1, 'gift'],
          [2, gift],
        ],
      ],
      [
        3,
        [
          [1, 'spark'],
          [2, spark],
        ],
      ],
      ...sparks,
      hero,
    ]),
  )
}
