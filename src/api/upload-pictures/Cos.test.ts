/*
 * Runs the upload against a simulated `fetch` that plays three parts: the local file, the service
 * that grants uploads, and the storage. The tests cover where the address comes from and what
 * happens when the storage keeps only part of a picture.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { uploadFileToTencentClound } from './Cos'

const location = 'pictures.example/a.jpg'
const portrait = new Blob(['portrait'], { type: 'image/jpeg' })

/** Simulates a storage for `maxSize` bytes, and a phone app that can send files, but not blobs. */
const openStorage = (maxSize: number) => {
  let stored = new Blob()
  const replies: Record<string, (body?: unknown) => Response> = {
    'blob:portrait': () => new Response(portrait),
    'https://pictures.example/put': (body) => {
      // Keeps the first `maxSize` bytes of a file. Any other body is stored as JSON, so a plain
      // blob would become `{}` and fail the size check.
      stored = body instanceof File ? body.slice(0, maxSize) : new Blob([JSON.stringify(body)])
      return Response.json({ location })
    },
    [`https://${location}`]: () => new Response(stored),
  }
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit = {}) => {
    // Unknown addresses get a permission without `location`, so the upload must take it from the
    // storage's reply.
    const grant = () => Response.json({ method: 'PUT', url: 'https://pictures.example/put' })
    return (replies[url] ?? grant)(body)
  })
}

afterEach(() => void vi.unstubAllGlobals())

test('the upload permission can contain the address, if the storage replies without one', async () => {
  const grant = { method: 'PUT', url: 'https://pictures.example/put', location }
  vi.stubGlobal('fetch', async (url: string) => {
    if (url === grant.url) return new Response(null, { status: 204 })
    return url.includes('grant') ? Response.json(grant) : new Response(portrait)
  })
  expect(await uploadFileToTencentClound('a.jpg', 'blob:portrait')).toBe(location)
})

test('an upload succeeds only if the storage has the whole picture', async () => {
  openStorage(Infinity)
  expect(await uploadFileToTencentClound('a.jpg', 'blob:portrait')).toBe(location)
  // Only 3 of the 8 bytes of `portrait` are stored, so the sizes differ and the upload is
  // rejected.
  openStorage(3)
  await expect(uploadFileToTencentClound('a.jpg', 'blob:portrait')).rejects.toThrow('whole')
})
