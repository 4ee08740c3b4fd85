import { encodeFields, type Fields, withQuery } from './url'

export interface HttpRequest {
  readonly url: string
  readonly method?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  readonly query?: Fields
  /** Body of the request. Set either `form` or `body`, or neither. */
  readonly form?: Fields
  readonly body?: BodyInit
  readonly timeout?: number
  /**
   * Time after which the request is sent once more if it is still pending, in ms; 0 = never. The
   * first reply with status 200 counts, or else the result of the attempt that ends last.
   */
  readonly retryDelay?: number
  /** Called before the request is sent again. Return false to prevent that. */
  readonly mayRepeat?: () => boolean
  /** Whether to return the reply's body as a `Blob`, instead of text or parsed JSON. */
  readonly asBlob?: boolean
}

export interface HttpReply<T = unknown> {
  readonly status: number
  readonly body: T
}

export interface HttpFailure {
  readonly errMsg: string
}

/** Turns a `Blob` into a `File`: phone apps would send a plain `Blob` as "{}". */
const sendable = (body?: BodyInit) =>
  body instanceof Blob && !(body instanceof File)
    ? new File([body], 'file', { type: body.type })
    : body

const formHeaders = { 'Content-Type': 'application/x-www-form-urlencoded; charset=UTF-8' }

const parse = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return text
  }
}

const exchange = async <T>(request: HttpRequest, signal: AbortSignal): Promise<HttpReply<T>> => {
  const { url, method = 'GET', query, form, body, asBlob } = request
  const response = await fetch(withQuery(url, query), {
    method,
    ...(form ? { body: encodeFields(form), headers: formHeaders } : { body: sendable(body) }),
    // Use the browser's cache only for files and pictures. With the cache, browsers delay a retry
    // while the first attempt is pending.
    cache: asBlob ? 'default' : 'no-store',
    signal,
  })
  return {
    status: response.status,
    body: (asBlob ? await response.blob() : parse(await response.text())) as T,
  }
}

/**
 * Limit for the delay of the retry timer, in ms. If the timer runs even later, the phone was in
 * standby: then the request isn't sent again.
 */
const maxRetryLateness = 2000

/**
 * Resolves with the reply, whatever its status. Rejects with an `HttpFailure` if the connection
 * fails or there is no reply within `timeout`.
 */
export const http = <T = unknown>(request: HttpRequest): Promise<HttpReply<T>> =>
  new Promise((resolve, reject) => {
    const { timeout = 100_000, retryDelay = 0, mayRepeat = () => true } = request
    const start = Date.now()
    const fail = (errMsg: string) => reject({ errMsg } satisfies HttpFailure)
    const abort = new AbortController()
    const end = () => {
      clearTimeout(timer)
      clearTimeout(retryTimer)
      abort.abort()
    }
    let pending = 0
    const send = async () => {
      pending += 1
      const answer = await exchange<T>(request, abort.signal).catch(() => undefined)
      pending -= 1
      // Wait for the other attempt, which may get a better reply.
      if (answer?.status !== 200 && pending) return
      if (answer) resolve(answer)
      else fail('request:fail')
      end()
    }
    const repeat = () => {
      if (Date.now() < start + retryDelay + maxRetryLateness && mayRepeat()) void send()
    }
    const timer = setTimeout(() => {
      fail('request:fail timeout')
      end()
    }, timeout)
    const retryTimer = retryDelay ? setTimeout(repeat, retryDelay) : undefined
    void send()
  })
