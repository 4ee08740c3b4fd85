import { afterEach, expect, test, vi } from 'vitest'
import { uploadFileToTencentClound } from './Cos'

const location = 'pictures.example/a.jpg'
const portrait = new Blob(['portrait'], { type: 'image/jpeg' })

/** A storage that keeps at most so many bytes, behind the phone shell's own `fetch`. */
const openStorage = (room: number) => {
  let stored = new Blob()
  const answers: Record<string, (body?: unknown) => Response> = {
    'blob:portrait': () => new Response(portrait),
    'https://pictures.example/put': (body) => {
      stored = body instanceof File ? body.slice(0, room) : new Blob([JSON.stringify(body)])
      return Response.json({ location })
    },
    [`https://${location}`]: () => new Response(stored),
  }
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit = {}) => {
    const grant = () => Response.json({ method: 'PUT', url: 'https://pictures.example/put' })
    return (answers[url] ?? grant)(body)
  })
}

afterEach(() => void vi.unstubAllGlobals())

test('a storage that says nothing has the picture where its grant says', async () => {
  const grant = { method: 'PUT', url: 'https://pictures.example/put', location }
  vi.stubGlobal('fetch', async (url: string) => {
    if (url === grant.url) return new Response(null, { status: 204 })
    return url.includes('grant') ? Response.json(grant) : new Response(portrait)
  })
  expect(await uploadFileToTencentClound('a.jpg', 'blob:portrait')).toBe(location)
})

test('a picture counts as uploaded only when all of it is in the storage', async () => {
  openStorage(Infinity)
  expect(await uploadFileToTencentClound('a.jpg', 'blob:portrait')).toBe(location)
  openStorage(3)
  await expect(uploadFileToTencentClound('a.jpg', 'blob:portrait')).rejects.toThrow('whole')
})
