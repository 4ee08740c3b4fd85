import { mkdirSync, rmSync } from 'node:fs'
import sharp from 'sharp'
import { night } from '../../art/palette'
import { box, sheet } from '../../art/svg'
import { logo, mark } from '../../art/tables/app'

/** Returns a square picture, `size` pixels wide. */
const draw = (size: number, body: string, view = [0, 0, 256, 256]) =>
  sharp(Buffer.from(sheet(size, size, body, view))).png()

const densities = { mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 }
/** View with a wide margin: Android only shows the middle two thirds of icon and splash picture. */
const viewWithMargin = [-47, -58, 350, 350]

export const drawAndroid = async (resources: string) => {
  for (const [name, density] of Object.entries(densities)) {
    const launcher = `${resources}/mipmap-${name}/ic_launcher`
    await draw(48 * density, logo()).toFile(`${launcher}.png`)
    await draw(48 * density, logo(128)).toFile(`${launcher}_round.png`)
    await draw(108 * density, mark, viewWithMargin).toFile(`${launcher}_foreground.png`)
  }
  // Use one splash picture for all screens, and delete those that Capacitor has created.
  const sizes = Object.keys(densities).flatMap((name) => [`-land-${name}`, `-port-${name}`])
  for (const size of ['', ...sizes])
    rmSync(`${resources}/drawable${size}/splash.png`, { force: true })
  mkdirSync(`${resources}/drawable-nodpi`, { recursive: true })
  await draw(1152, mark, viewWithMargin).toFile(`${resources}/drawable-nodpi/splash.png`)
}

export const drawIos = async (assets: string) => {
  // Apple refuses icons with an alpha channel.
  await draw(1024, logo(0)).removeAlpha().toFile(`${assets}/AppIcon.appiconset/AppIcon-512@2x.png`)
  const splash = draw(
    2732,
    box(0, 0, 2732, 2732, 0, night.deep) +
      `<svg x="1185" y="1185" width="362" height="362" viewBox="0 0 256 256">${logo()}</svg>`,
    [0, 0, 2732, 2732],
  )
  for (const end of ['', '-1', '-2']) {
    await splash.toFile(`${assets}/Splash.imageset/splash-2732x2732${end}.png`)
  }
}
