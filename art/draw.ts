/* Draws public/static. `npm run art` draws everything, `npm run art -- gameH` only paths with that word. */
import { mkdir, writeFile } from 'node:fs/promises'
import { dirname, extname, join } from 'node:path'
import sharp from 'sharp'
import type { Picture } from './svg'
import { backgrounds } from './backgrounds'
import { app } from './tables/app'
import { avatars } from './tables/avatars'
import { cards } from './tables/cards'
import { home } from './tables/home'
import { lessons } from './tables/lessons'
import { story } from './tables/story'
import { team } from './tables/team'

const folder = join(import.meta.dirname, '../public/static')

const raster = (svg: string) => sharp(Buffer.from(svg))

function encode({ path, svg, frames, colours = 256 }: Picture) {
  switch (extname(path)) {
    case '.jpg':
      return raster(svg)
        .flatten({ background: '#fff' })
        .jpeg({ quality: 80, mozjpeg: true })
        .toBuffer()
    case '.webp':
      return raster(svg).webp({ quality: 82 }).toBuffer()
    case '.svg':
      return Buffer.from(svg)
    case '.gif':
      return Promise.all(frames!.map((frame) => raster(frame).png().toBuffer())).then((pages) =>
        sharp(pages, { join: { animated: true } })
          .gif({ delay: pages.map(() => 80), colours: 32 })
          .toBuffer(),
      )
    default:
      return raster(svg).png({ palette: true, colours, quality: 92, effort: 8 }).toBuffer()
  }
}

const only = process.argv[2] ?? ''
const all = [app, avatars, backgrounds, home, team, lessons, story, cards].flat()
const pictures = all.filter(({ path }) => path.includes(only))
const taken = new Set<string>()

for (const picture of pictures) {
  if (taken.has(picture.path)) throw new Error(`Two pictures are called ${picture.path}`)
  taken.add(picture.path)
  const file = join(folder, picture.path)
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, await encode(picture))
}
console.log(`${pictures.length} pictures drawn`)
