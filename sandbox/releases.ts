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
export const version = (): VersionReply => ({
  upgradeNotice: ['房间更稳定，声音更清晰', '修复了一些已知问题'],
  staticVersion,
  androidVersion: '1.0.0',
  androidLink: address('morvanti.apk'),
  iOSVersion: '1.0.0',
  iOSLink: `${site.origin}/web/share`,
  AndroidWgtLink: address('morvanti.wgt'),
  iOSWgtLink: address('morvanti.wgt'),
  ...switches.version,
})

/** Stands for a package or patch: the client checks, stores and hands it on but never looks inside. */
const packed = (file: string): Buffer =>
  Buffer.concat(
    Array.from({ length: 20_000 }, (_, i) => createHash('sha256').update(`${file} ${i}`).digest()),
  )

/** A package or patch, or with ".sig" its detached signature as WebCrypto takes it, in base64. */
export function releaseFile(file: string): Buffer | undefined {
  const [, name = '', signature] = /^([\w.-]+\.(?:apk|wgt))(\.sig)?$/.exec(file) ?? []
  if (!name) return undefined
  if (!signature) return packed(name)
  const raw = sign('sha256', packed(name), { key: privateKey, dsaEncoding: 'ieee-p1363' })
  return Buffer.from(raw.toString('base64'))
}
