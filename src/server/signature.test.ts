/*
 * Checks `isSigned` with signatures made by Node's crypto, and `isSafeSource` with a list of
 * addresses. The key pair is new on each run, and its public half reaches the code through the
 * mocked config. Each case fills the shared `answer`, which the mocked `http` returns as the
 * signature file.
 */
import { createHash, generateKeyPairSync, sign } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { isSafeSource, isSigned } from './signature'

const pair = () => generateKeyPairSync('ec', { namedCurve: 'P-256' })
const { publicKey, privateKey } = pair()
const bytes = Buffer.from('a packed build')
const signature = (key = privateKey, data = bytes, version = '1.0.1') => {
  const release = [Buffer.from(`${version}\n`), createHash('sha256').update(data).digest()]
  // Web Crypto expects r and s as raw bytes; a signature in DER, Node's default, would not verify.
  const raw = sign('sha256', Buffer.concat(release), { key, dsaEncoding: 'ieee-p1363' })
  return raw.toString('base64')
}

const answer = vi.hoisted(() => ({ status: 200, body: '' }))
vi.mock('@/config', () => ({
  // A getter, because the mock is set up before `publicKey` has its value; the key is read only
  // when `isSigned` runs.
  get updateKey() {
    return publicKey.export({ type: 'spki', format: 'der' }).toString('base64')
  },
}))
vi.mock('@/kit', () => ({
  http: async () => answer,
  files: { readBytes: async () => new Uint8Array(bytes) },
}))

test.each([
  ['the operator signed', 200, signature(), true],
  ['somebody else signed', 200, signature(pair().privateKey), false],
  ['was changed afterwards', 200, signature(privateKey, Buffer.from('another')), false],
  ['was signed as an older version', 200, signature(privateKey, bytes, '1.0.0'), false],
  ['has no signature', 404, signature(), false],
  ['has a web page in place of a signature', 200, '<html>', false],
])('accepts only signed files: one that %s', async (_, status, body, accepted) => {
  vi.spyOn(console, 'warn').mockReturnValue()
  Object.assign(answer, { status, body })
  expect(await isSigned('https://content/app.apk', '_doc/package/app.apk', '1.0.1')).toBe(accepted)
})

// What stands before an @ is a user name, so that host is `content`. A path alone makes `new URL`
// throw, which counts as false.
test.each([
  ['https://content/app.apk', true],
  ['http://localhost:4300/app.apk', true],
  ['http://127.0.0.1/app.apk', true],
  ['http://content/app.apk', false],
  ['http://localhost.content/app.apk', false],
  ['http://127.0.0.1@content/app.apk', false],
  ['/app.apk', false],
])('%s may be installed: %s', (url, safe) => {
  expect(isSafeSource(url)).toBe(safe)
})
