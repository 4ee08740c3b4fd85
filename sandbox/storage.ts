/*
 * Keeps uploaded pictures in memory and serves them over HTTP. A signed-in player first asks for a
 * grant, which reserves a new name in `objects` and returns a signed address. A PUT to that
 * address checks the picture and stores its bytes; from then on, a GET of the same name returns
 * them. Until the upload, the entry has an owner and a type but no body, and counts as missing.
 * Deletion also needs a grant, given only to the owner.
 */
import { createHmac, randomBytes, randomUUID, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import sharp from 'sharp'
import { readBody, sendJson } from './http'
import { site } from './site'
import { type Player, Refusal, signedIn } from './world'

const types: Readonly<Record<string, string>> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  gif: 'image/gif',
}
const maxSize = 10_000_000
/** Limit of width and height in pixels: even a small file can be too large for a phone to draw. */
const maxSide = 4096
const grantLifetime = 60_000

const objects = new Map<string, { readonly owner: Player; readonly type: string; body?: Buffer }>()
/**
 * Made anew at each start, so grants from an earlier run no longer match.
 */
const secret = randomBytes(32)
const sign = (text: string): string => createHmac('sha256', secret).update(text).digest('hex')

/**
 * Without a slash, `lastIndexOf` gives -1, so the slice starts at 0 and keeps the whole text.
 */
const nameOf = (location: string): string => location.slice(location.lastIndexOf('/') + 1)

/** Returns the full address of an uploaded picture, from any address that ends with its name. */
export const uploadedPicture = (location: string): string | undefined =>
  objects.get(nameOf(location))?.body && `${site.origin}/storage/${nameOf(location)}`

/** Returns the address of a picture, without "http://"; undefined if `player` didn't upload it. */
export const ownPicture = (player: Player, location: string): string | undefined => {
  const name = nameOf(location)
  return objects.get(name)?.owner === player && uploadedPicture(name)
    ? `${site.host}/storage/${name}`
    : undefined
}

/** Returns a new file name for an upload, with the extension of the player's file. */
function reserve(owner: Player, key: string): string {
  const extension = key.split('.').pop()?.toLowerCase() ?? ''
  // `hasOwn` keeps inherited names out: an extension such as "constructor" would otherwise find a
  // value.
  const type = Object.hasOwn(types, extension) && types[extension]
  if (!type) throw new Refusal(403, '不支持的图片格式')
  const name = `${randomUUID()}.${extension}`
  objects.set(name, { owner, type })
  return name
}

/** Returns a signed address for one upload or deletion, valid for a minute. */
function grant(params: URLSearchParams): object {
  const player = signedIn(params.get('uId') ?? '')
  const key = params.get('key') ?? ''
  const method = params.get('method') === 'DELETE' ? 'DELETE' : 'PUT'
  const name = method === 'PUT' ? reserve(player, key) : nameOf(key)
  // A name just reserved belongs to the player, so this matters for deletions, where the name
  // comes from the request.
  if (objects.get(name)?.owner !== player) throw new Refusal(403, '文件不存在')
  const until = Date.now() + grantLifetime
  // The signature covers method, name and expiry, so an upload grant can't delete, and its time
  // can't be extended.
  const signature = sign(`${method} ${name} ${until}`)
  return { method, url: `${site.origin}/storage/${name}?until=${until}&sign=${signature}` }
}

function checkGrant(name: string, method: string, params: URLSearchParams): void {
  const until = params.get('until') ?? ''
  const given = Buffer.from(params.get('sign') ?? '')
  const right = Buffer.from(sign(`${method} ${name} ${until}`))
  // `timingSafeEqual` throws if the lengths differ, so they are compared first.
  const isGenuine = given.length === right.length && timingSafeEqual(given, right)
  if (!isGenuine || Date.now() > Number(until)) throw new Refusal(403, '授权已过期')
}

async function put(name: string, request: IncomingMessage): Promise<object> {
  const object = objects.get(name)
  if (!object || object.body) throw new Refusal(403, '授权已使用')
  const body = await readBody(request, maxSize)
  // Data that sharp can't read gives undefined, and so the same refusal as an unsupported format.
  const picture = await sharp(body)
    .metadata()
    .catch(() => undefined)
  if (!picture || !Object.hasOwn(types, picture.format)) throw new Refusal(403, '不支持的图片格式')
  if (Math.max(picture.width, picture.height) > maxSide) throw new Refusal(403, '图片尺寸过大')
  object.body = body
  return { location: `${site.host}/storage/${name}` }
}

export async function serveStorage(
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://sandbox')
  const name = nameOf(url.pathname)
  const method = request.method ?? 'GET'
  try {
    // Reserved names end with an extension, so none of them can be "grant".
    if (name === 'grant') return sendJson(response, grant(url.searchParams))
    if (method !== 'GET') {
      checkGrant(name, method, url.searchParams)
      if (method === 'PUT') return sendJson(response, await put(name, request))
      // Only DELETE gets here: `grant` signs nothing but PUT and DELETE, so other methods fail in
      // `checkGrant`.
      objects.delete(name)
      return sendJson(response, {})
    }
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    response.writeHead(403, { 'content-type': 'text/plain; charset=utf-8' }).end(error.text)
    return
  }
  const object = objects.get(name)
  if (!object?.body) return void response.writeHead(404).end()
  response.writeHead(200, {
    'content-type': object.type,
    'cache-control': 'max-age=31536000, immutable',
    'x-content-type-options': 'nosniff',
  })
  response.end(object.body)
}
