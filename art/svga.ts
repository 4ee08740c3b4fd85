import { deflateSync } from 'node:zlib'

/** Centre, scale, rotation (in radians) and opacity of a layer in one frame. */
export interface Pose {
  x: number
  y: number
  scale?: number
  turn?: number
  alpha?: number
}

interface Moving {
  /** Width and height of the layer's picture. */
  size: number
  /** Returns the pose at a time: `t` runs from 0 to 1 during the animation. */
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

/** Encodes a protocol-buffer message. Numbers are floats unless they are marked as `whole`. */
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

/** Returns an SVGA 2 animation, `side` wide and high. The images of its layers are PNG files. */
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
