import { deflateSync } from 'node:zlib'

/** Place of a picture in one frame, by its centre. */
export interface Pose {
  readonly x: number
  readonly y: number
  readonly scale?: number
  /** radians */
  readonly turn?: number
  readonly alpha?: number
}

export interface Sprite {
  /** Key of `images`. */
  readonly image: string
  readonly width: number
  readonly height: number
  /** `time` runs from 0 to 1 over the film. */
  pose(time: number): Pose
}

export interface Film {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  /** PNG files by key. */
  readonly images: Readonly<Record<string, Uint8Array>>
  /** Drawn in this order. */
  readonly sprites: readonly Sprite[]
}

const varint = (value: number): Buffer =>
  value < 128
    ? Buffer.from([value])
    : Buffer.concat([Buffer.from([(value % 128) + 128]), varint(Math.floor(value / 128))])
const int = (field: number, value: number) => Buffer.concat([varint(field * 8), varint(value)])
const bytes = (field: number, value: string | Uint8Array) =>
  Buffer.concat([varint(field * 8 + 2), varint(Buffer.byteLength(value)), Buffer.from(value)])
const floats = (...values: number[]) =>
  Buffer.concat(
    values.map((value, index) => {
      const field = Buffer.alloc(5, (index + 1) * 8 + 5)
      field.writeFloatLE(value, 1)
      return field
    }),
  )

const frame = ({ width, height, pose }: Sprite, time: number) => {
  const { x, y, scale = 1, turn = 0, alpha = 1 } = pose(time)
  const cos = Math.cos(turn) * scale
  const sin = Math.sin(turn) * scale
  const left = x - (cos * width - sin * height) / 2
  const top = y - (sin * width + cos * height) / 2
  return Buffer.concat([
    floats(alpha),
    bytes(2, floats(0, 0, width, height)),
    bytes(3, floats(cos, sin, -sin, cos, left, top)),
  ])
}

/** Writes an SVGA file of format 2. */
export const svga = ({ width, height, fps, frames, images, sprites }: Film): Buffer => {
  const times = Array.from({ length: frames }, (_, index) => index / Math.max(frames - 1, 1))
  return deflateSync(
    Buffer.concat([
      bytes(1, '2.0'),
      bytes(2, Buffer.concat([floats(width, height), int(3, fps), int(4, frames)])),
      ...Object.entries(images).map(([key, png]) =>
        bytes(3, Buffer.concat([bytes(1, key), bytes(2, png)])),
      ),
      ...sprites.map((sprite) =>
        bytes(
          4,
          Buffer.concat([
            bytes(1, sprite.image),
            ...times.map((time) => bytes(2, frame(sprite, time))),
          ]),
        ),
      ),
    ]),
  )
}
