/* Draws the pictures in public/static; `npm run art -- gameH` only paths with "gameH". */
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import sharp from 'sharp'
import type { Picture } from './svg'
import { backgrounds } from './backgrounds'
import { app } from './tables/app'
import { avatars } from './tables/avatars'
import { addFriend, font } from './font'
import { svga } from './svga'
import { cards } from './tables/cards'
import { day } from './tables/day'
import { festive } from './tables/festive'
import { frames } from './tables/frames'
import { guides } from './tables/guides'
import { home } from './tables/home'
import { lessons } from './tables/lessons'
import { parties } from './tables/parties'
import { shop } from './tables/shop'
import { story } from './tables/story'
import { team } from './tables/team'
import { luckyWheel } from './tables/wheel'

/**
 * Resolved from the folder of this script, so the output lands in the same place whatever
 * directory the command is started from.
 */
const folder = join(import.meta.dirname, '../public/static')

/**
 * SVG is rendered at 72 dpi for scale 1. Scale 2 means 144 dpi, which gives twice the pixels drawn
 * from the vectors instead of an enlarged bitmap.
 */
const raster = (svg: string, scale = 1) => sharp(Buffer.from(svg), { density: 72 * scale })

const png = (svg: string, colours = 256, scale = 1) =>
  raster(svg, scale).png({ palette: true, colours, quality: 92, effort: 8 }).toBuffer()

/**
 * The extension alone decides the format. Frames matter only for .gif and layers only for .svga,
 * while colours and scale take effect only in the default branch.
 */
async function encode({ path, svg, width, frames = [], layers = [], colours, scale }: Picture) {
  switch (extname(path)) {
    // JPEG has no transparency, so see-through parts are laid on white first.
    case '.jpg':
      return raster(svg)
        .flatten({ background: '#fff' })
        .jpeg({ quality: 80, mozjpeg: true })
        .toBuffer()
    case '.webp':
      return raster(svg).webp({ quality: 82 }).toBuffer()
    case '.svg':
      return Buffer.from(svg)
    // Each frame is rendered to a PNG of its own and the pages are then joined. The delay list
    // needs one entry per frame, here 80 ms each.
    case '.gif':
      return sharp(await Promise.all(frames.map((frame) => png(frame))), {
        join: { animated: true },
      })
        .gif({ delay: frames.map(() => 80), colours: 32 })
        .toBuffer()
    // Replaces the svg of each layer with a rendered image and passes its other fields on
    // unchanged.
    case '.svga':
      return svga(
        width,
        60,
        await Promise.all(
          layers.map(async ({ svg, ...layer }) => ({ ...layer, image: await png(svg) })),
        ),
      )
    default:
      return png(svg, colours, scale)
  }
}

const only = process.argv[2] ?? ''
const all = [
  app,
  avatars,
  backgrounds,
  home,
  team,
  lessons,
  parties,
  story,
  cards,
  shop,
  guides,
  frames,
  luckyWheel,
  festive,
  day,
].flat()
const pictures = all.filter(({ path }) => path.includes(only))
/**
 * Catches two tables that claim one path, where the later file would silently replace the earlier.
 * Only the selected pictures are compared, and files drawn before the clash stay on disk.
 */
const taken = new Set<string>()

for (const picture of pictures) {
  if (taken.has(picture.path)) throw new Error(`Two pictures are called ${picture.path}`)
  taken.add(picture.path)
  const file = join(folder, picture.path)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, await encode(picture))
}
// The font is written on each run, whatever the filter selects, so its folder has to be made here
// too.
await mkdir(join(folder, 'icon'), { recursive: true })
await writeFile(join(folder, 'icon/iconfont.ttf'), font('iconfont', [addFriend]))
console.log(`${pictures.length} pictures drawn`)
