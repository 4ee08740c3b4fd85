import { createHash, sign } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { VersionReply } from '../src/records'
import { site } from './site'
import { switches } from './switches'
import { staticVersion } from './content/catalogue'

/** Private key for development. `VITE_UPDATE_KEY` in `.env` is its public half. */
const privateKey = readFileSync(new URL('keys/update.pem', import.meta.url), 'utf8')

const address = (file: string): string => `${site.origin}/content/update/${file}`

/** Returns the versions of the app. There is no update unless the version switch sets one. */
export const version = (): VersionReply => {
  const { androidVersion = '1.0.0', iOSVersion = '1.0.0' } = switches.version
  return {
    upgradeNotice: ['房间更稳定，声音更清晰', '修复了一些已知问题'],
    staticVersion,
    androidVersion: `${androidVersion}`,
    androidLink: address(`${androidVersion}.apk`),
    iOSVersion: `${iOSVersion}`,
    iOSLink: `${site.origin}/web/share`,
    AndroidWgtLink: address(`${androidVersion}.wgt`),
    iOSWgtLink: address(`${iOSVersion}.wgt`),
    ...switches.version,
  }
}

/** Made-up content of a package or patch: the app can check its signature, but not install it. */
const fakePackage = (file: string): Buffer =>
  Buffer.concat(
    Array.from({ length: 20_000 }, (_, i) => createHash('sha256').update(`${file} ${i}`).digest()),
  )

/** Returns the package or patch with this file name or, for ".sig", its signature. */
export function releaseFile(file: string): Buffer | undefined {
  const [, name = '', version, signature] = /^(([\d.]+)\.(?:apk|wgt))(\.sig)?$/.exec(file) ?? []
  if (!name) return undefined
  if (!signature) return fakePackage(name)
  const hash = createHash('sha256').update(fakePackage(name)).digest()
  const release = Buffer.concat([Buffer.from(`${version}\n`), hash])
  const raw = sign('sha256', release, { key: privateKey, dsaEncoding: 'ieee-p1363' })
  return Buffer.from(raw.toString('base64'))
}
