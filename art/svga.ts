import { deflateSync } from 'node:zlib'

/** Where a layer stands at a moment: its middle, its size, its turn in radians, how much it shows. */
export interface Pose {
  x: number
  y: number
  scale?: number
  turn?: number
  alpha?: number
}

interface Moving {
  /** Drawn so wide and high. */
  size: number
  /** `t` runs from 0 to 1 over one round of the animation. */
  pose: (t: number) => Pose
}

export interface Layer extends Moving {
  svg: string
}

type Field = [id: number, value: string | Buffer | Field[] | number, whole?: true]

function varint(value: number) {
  const bytes = []
  for (; value > 127; value >>>= 7) bytes.push((value & 127) | 128)
  return Buffer.from([...bytes, value])
}

/** A protocol-buffer message; a number is a float unless it is marked as whole. */
function message(fields: Field[]): Buffer {
  return Buffer.concat(
    fields.flatMap(([id, value, whole]) => {
      if (typeof value === 'number') {
        if (whole) return [varint(id << 3), varint(value)]
        const float = Buffer.alloc(4)
        float.writeFloatLE(value)
        return [varint((id << 3) | 5), float]
      }
      const body = Array.isArray(value) ? message(value) : Buffer.from(value)
      return [varint((id << 3) | 2), varint(body.length), body]
    }),
  )
}

function frame(size: number, { x, y, scale = 1, turn = 0, alpha = 1 }: Pose): Field {
  const [a, b] = [scale * Math.cos(turn), scale * Math.sin(turn)]
  const half = size / 2
  const matrix = [a, b, -b, a, x - a * half + b * half, y - b * half - a * half]
  const layout: Field[] = [
    [3, size],
    [4, size],
  ]
  return [
    2,
    [
      [1, alpha],
      [2, layout],
      [3, matrix.map((value, i): Field => [i + 1, value])],
    ],
  ]
}

/** An SVGA 2 animation of a square field; images are PNG. */
export function svga(side: number, frames: number, layers: (Moving & { image: Buffer })[]) {
  const images = layers.map(({ image }) => image)
  const numberOf = (image: Buffer) => images.findIndex((one) => one.equals(image))
  const unique = [...new Set(images.map(numberOf))]
  const params: Field[] = [
    [1, side],
    [2, side],
    [3, 20, true],
    [4, frames, true],
  ]
  return deflateSync(
    message([
      [1, '2.0.0'],
      [2, params],
      ...unique.map((number, i): Field => [
        3,
        [
          [1, `p${i}`],
          [2, images[number]],
        ],
      ]),
      ...layers.map(({ image, size, pose }): Field => [
        4,
        [
          [1, `p${unique.indexOf(numberOf(image))}`],
          ...Array.from({ length: frames }, (_, i) => frame(size, pose(i / frames))),
        ],
      ]),
    ]),
  )
}
