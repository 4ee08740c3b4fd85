import { createHash, sign } from 'node:crypto'
import { readFileSync } from 'node:fs'
import type { VersionReply } from '../src/records'
import { site } from './site'
import { switches } from './switches'
import { staticVersion } from './content/catalogue'

/** The development key pair: `VITE_UPDATE_KEY` in `.env` holds its public half. */
const privateKey = readFileSync(new URL('keys/update.pem', import.meta.url), 'utf8')

const address = (file: string): string => `${site.origin}/content/update/${file}`

/** The version reply: everything is current until the version switch says otherwise. */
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

/** Stands for a package or patch: the client checks, stores and hands it on but never looks inside. */
const fakePackage = (file: string): Buffer =>
  Buffer.concat(
    Array.from({ length: 20_000 }, (_, i) => createHash('sha256').update(`${file} ${i}`).digest()),
  )

/** The package or patch to a version, or with ".sig" its signature, for which the README has a command. */
export function releaseFile(file: string): Buffer | undefined {
  const [, name = '', version, signature] = /^(([\d.]+)\.(?:apk|wgt))(\.sig)?$/.exec(file) ?? []
  if (!name) return undefined
  if (!signature) return fakePackage(name)
  const hash = createHash('sha256').update(fakePackage(name)).digest()
  const release = Buffer.concat([Buffer.from(`${version}\n`), hash])
  const raw = sign('sha256', release, { key: privateKey, dsaEncoding: 'ieee-p1363' })
  return Buffer.from(raw.toString('base64'))
}
