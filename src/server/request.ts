import { addressOf, hostOf } from '@/config'
import { type HttpReply, type HttpRequest, hideLoading, http, storage, toast } from '@/kit'
import type { ApiReply, ImReplies, Replies } from '@/records'
import { recognisesRepeats, noteReply } from './repeats'

export type Params = Record<string, string | number | boolean | undefined>
export type Method = 'GET' | 'POST'

type Timing = Pick<HttpRequest, 'timeout' | 'retryDelay' | 'mayRepeat'>

/**
 * Time after which a request to the game server counts as failed, in ms, even if the server has
 * carried it out. It is long because pages load slowly on a bad connection, and because a late
 * reply still shows whether a change was made.
 */
const replyTimeout = 10_000
/** Time to wait for the reply to a move, in ms: a phase leaves time for only a few tries. */
const moveTimeout = 2500
/**
 * Sends a request again if it is still pending after 5 s; a change only if the server recognises
 * repeated requests. For requests on which the player waits, e.g. to join a room.
 */
export const quickRetry = { retryDelay: 5000 } satisfies Timing

/** Whether a reply was just dropped because its account has signed out: then show no message. */
let hasDroppedReply = false

/**
 * Resolves with the reply, unless the account that sent the request has signed out: then rejects,
 * so that the next player neither gets the result nor reads about it.
 */
const forAccount = async <T>(uId: unknown, answer: Promise<T>): Promise<T> => {
  const isSignedIn = () => !uId || `${uId}` === `${storage.get('uid')}`
  const wasSignedIn = isSignedIn()
  await answer.catch(() => {})
  if (!wasSignedIn || isSignedIn()) return answer
  hasDroppedReply = true
  setTimeout(() => (hasDroppedReply = false))
  throw new Error('the account has signed out')
}

export const send = async (
  path: keyof Replies | keyof ImReplies,
  data: Params,
  method: Method,
  { mayRepeat = () => true, ...timing }: Timing,
) => {
  const { uId, requestId } = data
  const answer = await forAccount(
    uId,
    http({
      url: addressOf(path),
      method,
      ...timing,
      // Requests without an id can always be repeated: a second one changes nothing.
      mayRepeat: () => (!requestId || recognisesRepeats(hostOf(path))) && mayRepeat(),
      ...(method === 'GET' ? { query: data } : { form: data }),
    }),
  )
  noteReply(path, requestId, answer.body)
  return answer
}

/** Returns the reply with `errno` as a number; undefined if it isn't a valid reply. */
export const readReply = <Payload>(body: unknown): ApiReply<Payload> | undefined => {
  const error = (body as Partial<ApiReply> | null)?.error
  if (typeof error !== 'object' || error === null) return
  return {
    ...(body as object),
    error: { ...error, errno: Number(error.errno) },
  } as ApiReply<Payload>
}

/**
 * Sends a request to the game server. Resolves with the reply, even if the server refuses the
 * request: see its `error.errno`. Rejects if no valid reply arrives in time.
 */
export const request = async <Path extends keyof Replies>(
  path: Path,
  data: Params = {},
  method: Method = 'GET',
  { timeout = replyTimeout, ...repeat }: Timing = {},
): Promise<ApiReply<Replies[Path]>> => {
  const start = Date.now()
  let answer: HttpReply
  try {
    // Stop at the timeout: a later reply is ignored, and a button may be locked while waiting.
    answer = await send(path, data, method, { timeout, ...repeat })
  } finally {
    hideLoading()
  }
  const inTime = Date.now() - start < timeout
  const reply = readReply<Replies[Path]>(answer.body)
  if (answer.status !== 200 || !inTime || !reply) throw answer
  return reply
}

/** Returns an id for a change. A retry with the same id can get the result of the first try. */
export const newRequestId = () => crypto.getRandomValues(new Uint32Array(4)).join('-')

/**
 * Adds an id to the data of a change, unless it has one. After a lost connection, browsers may
 * repeat requests by themselves: the server can recognise them by the id.
 */
export const withRequestId = (data: Params = {}): Params => ({ requestId: newRequestId(), ...data })

/** Like `request`, for requests that change something on the server. */
export const requestChange = <Path extends keyof Replies>(
  path: Path,
  data?: Params,
  method?: Method,
  timing?: Timing,
) => request(path, withRequestId(data), method, timing)

/**
 * Like `requestChange`, for a move during a phase of a game. The timeout is short, so that the
 * player can try again before the phase ends. The next status shows whether the move counted.
 */
export const requestMove = <Path extends keyof Replies>(path: Path, data?: Params) =>
  request(path, withRequestId(data), 'GET', { timeout: moveTimeout })

export const toastUnlessSignedOut = (text: string) => {
  if (!hasDroppedReply) toast(text)
}

/** Shows a toast that no reply has arrived, unless the player has signed out. Returns false. */
export const toastNoReply = () => {
  toastUnlessSignedOut('网络状况不佳，请检查后重试')
  return false
}
