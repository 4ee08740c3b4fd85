import { unzlibSync } from 'fflate'

/** The numbers a to f of a canvas transform. */
export type Transform = readonly [number, number, number, number, number, number]

export interface Shape {
  /** SVG path. */
  readonly path: string
  readonly transform: Transform
  readonly fill?: string
  readonly stroke?: string
  readonly lineWidth: number
  readonly lineCap: CanvasLineCap
  readonly lineJoin: CanvasLineJoin
  readonly miterLimit: number
  readonly dash: readonly number[]
  readonly dashOffset: number
}

export interface Frame {
  readonly alpha: number
  readonly width: number
  readonly height: number
  readonly transform: Transform
  /** SVG path. Only the part of the sprite inside this path is drawn; "" = the whole sprite. */
  readonly clip: string
  readonly shapes: readonly Shape[]
}

export interface Sprite {
  readonly image: string
  /** Undefined for frames in which the sprite isn't visible. */
  readonly frames: readonly (Frame | undefined)[]
  /** Limits the sprite: only the parts that the mask would cover are drawn. */
  readonly mask?: Sprite
}

export interface MovieSound {
  readonly file: Blob
  readonly startFrame: number
  readonly endFrame: number
  /** Time to skip at the start of the file, in seconds. */
  readonly from: number
}

export interface Movie<Picture = ImageBitmap> {
  readonly width: number
  readonly height: number
  readonly fps: number
  readonly frames: number
  readonly sprites: readonly Sprite[]
  readonly images: ReadonlyMap<string, Picture>
  readonly sounds: readonly MovieSound[]
}

/**
 * Limits for the unpacked size, in bytes, and for the number of fields. A small file could unpack
 * to a thousand times its size, and use up the memory of each phone that plays it.
 */
const maxBytes = 32 * 2 ** 20
const maxFields = 2_000_000
/** Number of fields that the current file may still have. */
let fieldsLeft = 0

/** Reads the fields of a protocol buffer message. Missing fields are 0, "" or empty. */
class Message {
  private readonly fields: (number | Uint8Array<ArrayBuffer>)[][] = []

  constructor(bytes: Uint8Array<ArrayBuffer>) {
    const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
    let position = 0
    const readInteger = () => {
      let value = 0
      for (let unit = 1; ; unit *= 128) {
        const byte = view.getUint8(position++)
        value += (byte & 127) * unit
        if (byte < 128) return value
      }
    }
    const readValue = (wireType: number) => {
      if (wireType === 0) return readInteger()
      const length = wireType === 2 ? readInteger() : wireType === 5 ? 4 : NaN
      const start = position
      position += length
      if (!(position <= bytes.length)) throw new Error('The animation is incomplete')
      return wireType === 5 ? view.getFloat32(start, true) : bytes.subarray(start, position)
    }
    while (position < bytes.length) {
      if (--fieldsLeft < 0) throw new Error('The animation has too many parts')
      const tag = readInteger()
      ;(this.fields[tag >> 3] ??= []).push(readValue(tag & 7))
    }
  }

  has(id: number) {
    return id in this.fields
  }
  number(id: number) {
    return Number(this.fields[id]?.at(-1) ?? 0)
  }
  numbers(...ids: number[]) {
    return ids.map((id) => this.number(id))
  }
  all(id: number) {
    return (this.fields[id] ?? []) as Uint8Array<ArrayBuffer>[]
  }
  bytes(id: number) {
    return this.all(id).at(-1) ?? new Uint8Array()
  }
  text(id: number) {
    return new TextDecoder().decode(this.bytes(id))
  }
  message(id: number) {
    return new Message(this.bytes(id))
  }
  messages(id: number) {
    return this.all(id).map((bytes) => new Message(bytes))
  }
}

const transformOf = (owner: Message, id: number) =>
  (owner.has(id) ? owner.message(id).numbers(1, 2, 3, 4, 5, 6) : [1, 0, 0, 1, 0, 0]) as never

const colourOf = (style: Message, id: number) => {
  if (!style.has(id)) return
  const [red, green, blue, alpha] = style.message(id).numbers(1, 2, 3, 4)
  return `rgba(${[red, green, blue].map((part) => Math.round(part * 255))},${alpha})`
}

/** Returns an SVG path of two half ellipses. */
const ellipse = (x: number, y: number, rx: number, ry: number) =>
  `M${x - rx} ${y}a${rx} ${ry} 0 1 1 ${2 * rx} 0a${rx} ${ry} 0 1 1 ${-2 * rx} 0Z`

const rectangle = (x: number, y: number, width: number, height: number, corner: number) => {
  const r = Math.min(corner, width / 2, height / 2)
  const [across, down] = [width - 2 * r, height - 2 * r]
  const arc = (dx: number, dy: number) => `a${r} ${r} 0 0 1 ${dx} ${dy}`
  return `M${x + r} ${y}h${across}${arc(r, r)}v${down}${arc(-r, r)}h${-across}${arc(-r, -r)}v${-down}${arc(r, -r)}Z`
}

const shapeTypes = { rectangle: 1, ellipse: 2, unchanged: 3 }

const pathOf = (shape: Message) => {
  const kind = shape.number(1)
  if (kind === shapeTypes.rectangle) {
    const [x, y, width, height, corner] = shape.message(3).numbers(1, 2, 3, 4, 5)
    return rectangle(x, y, width, height, corner)
  }
  if (kind === shapeTypes.ellipse) {
    const [x, y, rx, ry] = shape.message(4).numbers(1, 2, 3, 4)
    return ellipse(x, y, rx, ry)
  }
  return shape.message(2).text(1)
}

const shapeOf = (shape: Message): Shape => {
  const style = shape.message(10)
  const dash = style.numbers(7, 8)
  return {
    path: pathOf(shape),
    transform: transformOf(shape, 11),
    fill: colourOf(style, 1),
    stroke: colourOf(style, 2),
    lineWidth: style.number(3),
    lineCap: (['butt', 'round', 'square'] as const)[style.number(4)],
    lineJoin: (['miter', 'round', 'bevel'] as const)[style.number(5)],
    miterLimit: style.number(6),
    dash: dash.some((length) => length > 0) ? dash : [],
    dashOffset: style.number(9),
  }
}

const framesOf = (sprite: Message) => {
  let shapes: readonly Shape[] = []
  return sprite.messages(2).map((frame): Frame | undefined => {
    const drawn = frame.messages(5)
    if (drawn[0]?.number(1) !== shapeTypes.unchanged) shapes = drawn.map(shapeOf)
    const alpha = frame.number(1)
    if (alpha <= 0) return
    const [width, height] = frame.message(2).numbers(3, 4)
    return { alpha, width, height, transform: transformOf(frame, 3), clip: frame.text(4), shapes }
  })
}

const maskSuffix = /\.matte$/

const spritesOf = (movie: Message) => {
  const all = movie.messages(4).map((sprite) => ({
    key: sprite.text(1),
    maskKey: sprite.text(3),
    sprite: { image: sprite.text(1).replace(maskSuffix, ''), frames: framesOf(sprite) },
  }))
  return all
    .filter(({ key }) => !maskSuffix.test(key))
    .map(({ sprite, maskKey }): Sprite => {
      const mask = maskKey ? all.find(({ key }) => key === maskKey)?.sprite : undefined
      return mask ? { ...sprite, mask } : sprite
    })
}

/** Reads an SVGA file of format 2. Throws if the file is incomplete or has another format. */
export const readMovie = (file: Uint8Array<ArrayBuffer>): Movie<Blob> => {
  // Data beyond `maxBytes` are cut off here. The file then counts as incomplete.
  const unpacked = unzlibSync(file, { out: new Uint8Array(maxBytes) })
  fieldsLeft = maxFields
  const movie = new Message(unpacked as Uint8Array<ArrayBuffer>)
  const [width, height, fps, frames] = movie.message(2).numbers(1, 2, 3, 4)
  if (!(width > 0 && height > 0 && frames > 0)) throw new Error('The animation is empty')

  const files = new Map(
    movie.messages(3).map((entry) => [entry.text(1), new Blob([entry.bytes(2)])]),
  )
  const sounds = movie.messages(5).flatMap((sound): MovieSound[] => {
    const key = sound.text(1)
    const file = files.get(key)
    const [startFrame, endFrame, skipped] = sound.numbers(2, 3, 4)
    return file ? [{ file, startFrame, endFrame: endFrame || frames, from: skipped / 1000 }] : []
  })
  for (const sound of movie.messages(5)) files.delete(sound.text(1))
  return { width, height, fps: fps || 20, frames, sprites: spritesOf(movie), images: files, sounds }
}
