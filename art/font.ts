/** Contours of a glyph in a square of 1000 x 1000: y points up, outer contours run clockwise. */
export type Glyph = [x: number, y: number][][]

/**
 * The mask turns negative numbers into two's complement: -1 is stored as 65535. Coordinate steps
 * to the left or down depend on this.
 */
const u16 = (...values: number[]) => {
  const out = Buffer.alloc(values.length * 2)
  values.forEach((value, i) => out.writeUInt16BE(value & 0xffff, i * 2))
  return out
}
const u32 = (...values: number[]) => {
  const out = Buffer.alloc(values.length * 4)
  values.forEach((value, i) => out.writeUInt32BE(value >>> 0, i * 4))
  return out
}

/**
 * Builds one glyph record: contour count, bounding box, last point of each contour, no
 * instructions, one flag per point, then all x steps and all y steps. Flag 1 marks a point on the
 * curve whose steps take 16 bits, so there are only straight segments.
 */
function outline(glyph: Glyph) {
  const points = glyph.flat()
  const xs = points.map(([x]) => x)
  const ys = points.map(([, y]) => y)
  // Starts at -1 because the format wants the index of the last point, not a count. Contours of
  // 24, 25 and 12 points give 23, 48 and 60.
  let last = -1
  const ends = glyph.map((contour) => (last += contour.length))
  // Coordinates are stored as differences from the point before, running on across contours; the
  // first counts from 0.
  const steps = (values: number[]) => values.map((value, i) => value - (i ? values[i - 1] : 0))
  const body = Buffer.concat([
    u16(
      glyph.length,
      Math.min(...xs),
      Math.min(...ys),
      Math.max(...xs),
      Math.max(...ys),
      ...ends,
      0,
    ),
    Buffer.alloc(points.length, 1),
    u16(...steps(xs), ...steps(ys)),
  ])
  // Pads to a multiple of four. The record of addFriend has 18 + 61 + 244 = 323 bytes and gets one
  // more.
  return Buffer.concat([body, Buffer.alloc((4 - (body.length % 4)) % 4)])
}

/**
 * Table checksum: the sum of big-endian 32-bit words, modulo 2^32. The three added zeros let a
 * short last chunk be read as a full word.
 */
const sum = (table: Buffer) => {
  let total = 0
  for (let i = 0; i < table.length; i += 4)
    total =
      (total + Buffer.concat([table.subarray(i, i + 4), Buffer.alloc(3)]).readUInt32BE(0)) >>> 0
  return total
}

/** Returns a TrueType font with these glyphs, from character U+E600 on. */
export function font(name: string, glyphs: Glyph[]) {
  // Glyph 0 is the one shown for missing characters. It comes before the given glyphs and has an
  // empty outline.
  const count = glyphs.length + 1
  const outlines = [Buffer.alloc(0), ...glyphs.map(outline)]
  // Holds one offset more than there are glyphs, since a length is the gap between neighbours. For
  // addFriend alone this is 0, 0, 324.
  const offsets = outlines.reduce((all, one) => [...all, all[all.length - 1] + one.length], [0])
  const first = 0xe600
  // The delta 1 - first turns a character code into a glyph number modulo 65536: U+E600 becomes 1.
  // The closing segment for 0xffff is required and leads to glyph 0.
  const map = u16(
    4,
    32,
    0,
    4,
    4,
    1,
    0,
    first + glyphs.length - 1,
    0xffff,
    0,
    first,
    0xffff,
    1 - first,
    1,
    0,
    0,
  )
  // Font names are big-endian UTF-16, while Node writes little-endian, hence the swap.
  const words = Buffer.from(name, 'utf16le').swap16()
  const names = [1, 2, 4, 6]
  // The directory follows the order of these keys and must be sorted by tag, with capitals before
  // small letters.
  const tables: Record<string, Buffer> = {
    'OS/2': Buffer.concat([
      u16(4, 1000, 400, 5, 0, 650, 600, 0, 75, 650, 600, 0, 350, 50, 250, 0),
      Buffer.alloc(10),
      u32(0, 0, 0, 0),
      Buffer.from('MORV'),
      u16(0x40, first, first + glyphs.length - 1, 1000, 0, 0, 1000, 0),
      u32(1, 0),
      u16(500, 700, 0, 32, 1),
    ]),
    cmap: Buffer.concat([u16(0, 1, 3, 1), u32(12), map]),
    glyf: Buffer.concat(outlines),
    head: Buffer.concat([
      u32(0x10000, 0x10000, 0, 0x5f0f3cf5),
      u16(3, 1000),
      Buffer.alloc(16),
      u16(0, 0, 1000, 1000, 0, 8, 2, 1, 0),
    ]),
    hhea: Buffer.concat([
      u32(0x10000),
      u16(1000, 0, 0, 1000, 0, 0, 1000, 1, 0, 0, 0, 0, 0, 0, 0, count),
    ]),
    hmtx: u16(...Array.from({ length: count }, () => [1000, 0]).flat()),
    loca: u32(...offsets),
    maxp: Buffer.concat([u32(0x10000), u16(count, 400, 20, 0, 0, 1, 0, 0, 0, 0, 0, 0, 0, 0)]),
    name: Buffer.concat([
      u16(0, names.length, 6 + names.length * 12),
      ...names.map((id) => u16(3, 1, 0x409, id, words.length, 0)),
      words,
    ]),
    post: u32(0x30000, 0, 0, 0, 0, 0, 0, 0),
  }
  const entries = Object.entries(tables)
  let at = 12 + entries.length * 16
  const directory: Buffer[] = []
  const bodies: Buffer[] = []
  for (const [tag, table] of entries) {
    // The directory records the length without padding, though the next table starts after it.
    directory.push(Buffer.from(tag), u32(sum(table), at, table.length))
    const padded = Buffer.concat([table, Buffer.alloc((4 - (table.length % 4)) % 4)])
    bodies.push(padded)
    at += padded.length
  }
  // 128 and 3 are search values derived from the largest power of two within the table count. They
  // hold for 8 to 15 tables.
  const file = Buffer.concat([
    u32(0x10000),
    u16(entries.length, 128, 3, entries.length * 16 - 128),
    ...directory,
    ...bodies,
  ])
  const head = 12 + entries.findIndex(([tag]) => tag === 'head') * 16 + 8
  // The adjustment field at byte 8 of head must still be zero while the file is summed, so it is
  // filled in last.
  file.writeUInt32BE((0xb1b0afba - sum(file)) >>> 0, file.readUInt32BE(head) + 8)
  return file
}

/**
 * Runs from the angle `to` down to `from`, which is clockwise with y pointing up. A full circle
 * ends on its starting point, so addFriend drops the first one.
 */
const arc = (
  x: number,
  y: number,
  rx: number,
  ry: number,
  from = 0,
  to = 360,
): [number, number][] =>
  Array.from({ length: 25 }, (_, i) => {
    const angle = ((to - ((to - from) * i) / 24) * Math.PI) / 180
    return [Math.round(x + rx * Math.cos(angle)), Math.round(y + ry * Math.sin(angle))]
  })

/** Character U+E600: a person with a plus sign. */
export const addFriend: Glyph = [
  arc(400, 660, 185, 185).slice(1),
  arc(400, 90, 330, 330, 0, 180),
  [
    [755, 700],
    [755, 590],
    [865, 590],
    [865, 510],
    [755, 510],
    [755, 400],
    [675, 400],
    [675, 510],
    [565 + 40, 510],
    [605, 590],
    [675, 590],
    [675, 700],
  ]
    .reverse()
    .map(([x, y]): [number, number] => [x + 60, y]),
]
