import { updateKey } from '@/config'
import { files, http } from '@/kit'

const bytesOf = (base64: string) =>
  Uint8Array.from(atob(base64.trim()), (letter) => letter.charCodeAt(0))

const loopback = /^(localhost|127(\.\d+){3}|\[::1\])$/

/** Whether code from this address may be installed: only by https, or from the same machine. */
export const isSafeSource = (url: string) => {
  try {
    const { protocol, hostname } = new URL(url)
    return protocol === 'https:' || loopback.test(hostname)
  } catch {
    return false
  }
}

/**
 * Whether the operator has signed the downloaded file as this version. The version counts, so that
 * nobody can pass off an old release with known faults as a new one. The signature is in a `.sig`
 * file beside the download: ECDSA P-256 over the version, a line feed and the file's SHA-256; raw r
 * and s, in base64.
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
