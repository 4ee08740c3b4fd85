import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { readBody, sendJson } from './http'
import { site } from './site'
import { Refusal, signedIn } from './world'

const types: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
}
const maxSize = 10_000_000
const grantTime = 60_000

const objects = new Map<string, { readonly type: string; readonly body: Buffer }>()
const used = new Set<string>()
const secret = randomBytes(32)
const sign = (text: string): string => createHmac('sha256', secret).update(text).digest('hex')

/** The full address of an uploaded picture, given its key or any form of its location. */
export function uploadedPicture(location: string): string | undefined {
  const name = location.slice(location.lastIndexOf('/') + 1)
  return objects.has(name) ? `${site.origin}/storage/${name}` : undefined
}

/** One upload, by this player, under a new name, within a minute. */
function grant(params: URLSearchParams): object {
  signedIn(params.get('uId') ?? '')
  const extension = (params.get('key') ?? '').split('.').pop()?.toLowerCase() ?? ''
  if (!(extension in types)) throw new Refusal(500, '不支持的图片格式')
  const name = `${randomUUID()}.${extension}`
  const until = Date.now() + grantTime
  return {
    url: `${site.origin}/storage/${name}?until=${until}&sign=${sign(`${name} ${until}`)}`,
    method: 'PUT',
  }
}

async function put(name: string, url: URL, request: IncomingMessage): Promise<object> {
  const until = url.searchParams.get('until') ?? ''
  const given = Buffer.from(url.searchParams.get('sign') ?? '')
  const right = Buffer.from(sign(`${name} ${until}`))
  const genuine = given.length === right.length && timingSafeEqual(given, right)
  if (!genuine || Date.now() > Number(until) || used.has(name)) throw new Refusal(403, '上传已过期')
  used.add(name)
  const body = await readBody(request, maxSize)
  objects.set(name, { type: types[name.split('.').pop() ?? ''] ?? '', body })
  return { location: `${site.host}/storage/${name}` }
}

export async function serveStorage(
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://sandbox')
  const name = url.pathname.slice('/storage/'.length)
  try {
    if (name === 'grant') return sendJson(response, grant(url.searchParams))
    if (request.method === 'PUT') return sendJson(response, await put(name, url, request))
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    response.writeHead(403, { 'content-type': 'text/plain; charset=utf-8' }).end(error.text)
    return
  }
  const object = objects.get(name)
  if (!object) return void response.writeHead(404).end()
  response.writeHead(200, {
    'content-type': object.type,
    'cache-control': 'max-age=31536000, immutable',
    'x-content-type-options': 'nosniff',
  })
  response.end(object.body)
}
