import { addressOf, hostOf } from '@/config'
import { type HttpAnswer, type HttpRequest, hideLoading, http, storage, toast } from '@/kit'
import type { ApiReply, ImReplies, Replies } from '@/records'
import { doesOnce, noteReply } from './repeats'

export type Params = Record<string, string | number | boolean | undefined>
export type Method = 'GET' | 'POST'

type Timing = Pick<HttpRequest, 'timeout' | 'retryDelay' | 'mayRepeat'>

/**
 * The game server counts as unreachable when it takes this long, even if it did the work. On a slow
 * line a page comes late, and a late answer still tells whether a change was done. ms
 */
const replyTimeout = 10_000
/** A phase of a game lasts no longer than a few tries. ms */
const moveTimeout = 2500
/**
 * For the way into a room, through it and out of it, and for what is done once: one lost answer is soon
 * made up for.
 */
export const quickRetry = { retryDelay: 5000 } satisfies Timing

/** Whoever waited for an account that has gone hears that no answer came: he tells nobody. */
let isSilent = false

/**
 * An answer counts only for the account that asked: once that has signed out, it is lost. The next
 * player neither gets what it brings nor hears of it.
 */
const forAccount = async <T>(uId: unknown, answer: Promise<T>): Promise<T> => {
  const isThere = () => !uId || `${uId}` === `${storage.get('uid')}`
  const wasThere = isThere()
  await answer.catch(() => {})
  if (!wasThere || isThere()) return answer
  isSilent = true
  setTimeout(() => (isSilent = false))
  throw new Error('its account has signed out')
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
      // A question may come twice.
      mayRepeat: () => (!requestId || doesOnce(hostOf(path))) && mayRepeat(),
      ...(method === 'GET' ? { query: data } : { form: data }),
    }),
  )
  noteReply(path, requestId, answer.body)
  return answer
}

/** The reply with its outcome as a number: the server may send it as a text. */
export const readReply = <Payload>(body: unknown): ApiReply<Payload> | undefined => {
  const error = (body as Partial<ApiReply> | null)?.error
  if (typeof error !== 'object' || error === null) return
  return {
    ...(body as object),
    error: { ...error, errno: Number(error.errno) },
  } as ApiReply<Payload>
}

/** Asks the game server. Resolves with the reply, whose `error.errno` tells the outcome. */
export const request = async <Path extends keyof Replies>(
  path: Path,
  data: Params = {},
  method: Method = 'GET',
  { timeout = replyTimeout, ...repeat }: Timing = {},
): Promise<ApiReply<Replies[Path]>> => {
  const start = Date.now()
  let answer: HttpAnswer
  try {
    // A later answer counts for nothing, and whoever waits for it keeps a button locked.
    answer = await send(path, data, method, { timeout, ...repeat })
  } finally {
    hideLoading()
  }
  const inTime = Date.now() - start < timeout
  const reply = readReply<Replies[Path]>(answer.body)
  if (answer.status !== 200 || !inTime || !reply) throw answer
  return reply
}

/** Who tries a change again after a lost answer keeps its id, and hears what was done. */
export const newRequestId = () => crypto.getRandomValues(new Uint32Array(4)).join('-')

/**
 * Gives a change a name of its own. Browsers send a request again by themselves when its line was cut,
 * whatever its method: by the name the server knows that it has done it.
 */
export const withRequestId = (data: Params = {}): Params => ({ requestId: newRequestId(), ...data })

/** The same for what changes something on the server. */
export const requestChange = <Path extends keyof Replies>(
  path: Path,
  data?: Params,
  method?: Method,
  timing?: Timing,
) => request(path, withRequestId(data), method, timing)

/**
 * The same for a move that the phase of a game waits for: the player must get another try while it
 * lasts, and the next status tells what counted.
 */
export const requestMove = <Path extends keyof Replies>(path: Path, data?: Params) =>
  request(path, withRequestId(data), 'GET', { timeout: moveTimeout })

export const tellLoss = (text: string) => {
  if (!isSilent) toast(text)
}

/** For a player who waits for what he asked: he must not wait in vain. */
export const tellNoAnswer = () => {
  tellLoss('网络状况不佳，请检查后重试')
  return false
}
