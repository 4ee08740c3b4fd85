import type { IncomingMessage, ServerResponse } from 'node:http'
import { setTimeout as sleep } from 'node:timers/promises'
import { routes } from './areas'
import { readBody, sendJson } from './http'
import { oncePerRequestId } from './oncePerRequestId'
import { isDown, latencyOf, nextFault, switches, shouldDrop } from './switches'
import { type Call, type Handler, Refusal, signedIn } from './world'

/** Paths that are requested with POST. All others use GET, and `u/userlistaction` uses both. */
const posts = new Set([
  'sys/login',
  'sys/vcode',
  'sys/logout',
  'sys/loginoff',
  'sys/qrcode',
  'sys/report',
  'g/sgift',
  'pay/apple/verify',
  'pay/apple/abnormal',
  'api/v1/auth/authapplelogin',
  'api/v1/talk/create',
  'api/v1/talk/delete',
  'api/v1/talk/unread/clear',
  'api/v1/talk/game/unread/clear',
  'api/v1/talk/message/text',
  'api/v1/talk/message/images',
  'api/v1/talk/message/invite',
  'api/v1/talk/message/gift',
  'api/v1/talk/message/gametext',
  'api/v1/talk/message/deleteall',
])

const acceptsMethod = (path: string, method: string | undefined): boolean =>
  path === 'u/userlistaction' || method === (posts.has(path) ? 'POST' : 'GET')

type Envelope = (code: number, text: string, data?: object, payload?: unknown) => object

type Host = 'api' | 'im'

const envelopes: Record<Host, Envelope> = {
  api: (code, text, data, payload) => ({
    error: {
      errno: code,
      errmsg: code === 200 ? 'SUCC' : text,
      usermsg: text,
      ...(data && { data }),
    },
    ...(payload as object | undefined),
  }),
  im: (code, text, data, payload) => ({
    code,
    message: code === 200 ? 'success' : text,
    data: payload ?? data ?? {},
  }),
}

const handlers = new Map<string, Handler>(Object.entries(routes))
const unknownCalls = new Set<string>()

function refuseUnknown(path: string): never {
  if (!unknownCalls.has(path)) console.warn(`sandbox: no handler for ${path}`)
  unknownCalls.add(path)
  throw new Refusal(404, '服务暂未开放')
}

/** Returns the `requestId`; undefined if there is none, or if the simulated servers ignore it. */
async function requestIdOf(form: Promise<string>): Promise<string | undefined> {
  if (switches.forgetsRequests) return undefined
  return new URLSearchParams(await form.catch(() => '')).get('requestId') ?? undefined
}

async function handle(
  host: Host,
  path: string,
  method: string | undefined,
  form: Promise<string>,
): Promise<unknown> {
  const belongsHere = path.startsWith('api/v1/') === (host === 'im')
  const route = (belongsHere && handlers.get(path)) || refuseUnknown(path)
  if (!acceptsMethod(path, method)) throw new Refusal(405, `${method} not allowed`)
  const params = Object.fromEntries(new URLSearchParams(await form))
  return oncePerRequestId(`${path} ${params.uId}`, await requestIdOf(form), () =>
    route('open' in route ? ({ params } as Call) : { params, player: signedIn(params.uId) }),
  )
}

/** Handles a request to the game server (`/api`) or the messaging server (`/im`). */
export async function serveCall(
  host: Host,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const url = new URL(request.url ?? '/', 'http://sandbox')
  const path = url.pathname
    .slice(host.length + 1)
    .replace(/^\/+/, '')
    .toLowerCase()
  const envelope = envelopes[host]
  // Read the body now, so that the request is carried out even if the app stops waiting.
  const form =
    request.method === 'POST' ? readBody(request).then(String) : Promise.resolve(url.search)
  form.catch(() => {})
  await sleep(latencyOf(path))
  if (isDown() || shouldDrop()) {
    request.socket.destroy()
    return
  }
  const fault = nextFault(path)
  if (fault?.isAfter) {
    // The reply must be lost, so send only a status. If the connection were cut instead, the
    // browser would repeat the request by itself and get the reply.
    await handle(host, path, request.method, form).catch(() => {})
    if (!fault.hangs) response.writeHead(fault.status ?? 504).end()
    return
  }
  if (fault?.hangs) return
  if (fault?.status) {
    response.writeHead(fault.status).end()
    return
  }
  // Return the request's id, so that the app knows that it may safely repeat the request.
  const reply = async (body: object) =>
    sendJson(response, { ...body, requestId: await requestIdOf(form) })
  try {
    if (fault) throw new Refusal(fault.errno ?? 500, fault.text ?? '服务器繁忙')
    await reply(envelope(200, '', undefined, await handle(host, path, request.method, form)))
  } catch (error) {
    if (error instanceof Refusal) {
      await reply(envelope(error.code, error.text, error.data))
      return
    }
    console.error(`sandbox: ${path} failed`, error)
    response.writeHead(500).end()
  }
}
