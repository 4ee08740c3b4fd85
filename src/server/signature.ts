import { updateKey } from '@/config'
import { files, http } from '@/kit'

const bytesOf = (base64: string) =>
  Uint8Array.from(atob(base64.trim()), (letter) => letter.charCodeAt(0))

const loopback = /^(localhost|127(\.\d+){3}|\[::1\])$/

/** Code that the app installs travels by https only, except on the machine itself. */
export const isSafeSource = (url: string) => {
  try {
    const { protocol, hostname } = new URL(url)
    return protocol === 'https:' || loopback.test(hostname)
  } catch {
    return false
  }
}

/**
 * True when the operator signed the downloaded file as this version: an older one would bring its faults
 * back. The signature stands beside it on the server: ECDSA P-256 over the version, a line feed and the
 * file's SHA-256; raw r and s, in base64.
 */
export const isSigned = async (url: string, path: string, version: string): Promise<boolean> => {
  try {
    const { status, body } = await http<string>({ url: `${url}.sig` })
    if (status !== 200) return false
    const curve = { name: 'ECDSA', namedCurve: 'P-256' }
    const key = await crypto.subtle.importKey('spki', bytesOf(updateKey), curve, false, ['verify'])
    const hash = 'SHA-256'
    const file = await crypto.subtle.digest(hash, await files.readBytes(path))
    const release = await new Blob([`${version}\n`, file]).arrayBuffer()
    return await crypto.subtle.verify({ name: 'ECDSA', hash }, key, bytesOf(body), release)
  } catch (error) {
    console.warn('a signature could not be checked:', error)
    return false
  }
}
