import { encodeFields, type Fields, withQuery } from './url'

export interface HttpRequest {
  readonly url: string
  readonly method?: 'GET' | 'POST' | 'PUT' | 'DELETE'
  readonly query?: Fields
  /** At most one of these two is the body. */
  readonly form?: Fields
  readonly body?: BodyInit
  readonly timeout?: number
  /**
   * While there is no answer, the same request is sent once more after this time; the first answer
   * counts for both. ms
   */
  readonly retryDelay?: number
  /** Asked when that time has come. */
  readonly mayRepeat?: () => boolean
  /** The answer's body comes as a `Blob`, in place of text or what its JSON says. */
  readonly asBlob?: boolean
}

export interface HttpAnswer<T = unknown> {
  readonly status: number
  readonly body: T
}

export interface HttpFailure {
  readonly errMsg: string
}

/** The phone shells send of a plain `Blob` no more than "{}", but a `File` whole. */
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

const exchange = async <T>(request: HttpRequest, signal: AbortSignal): Promise<HttpAnswer<T>> => {
  const { url, method = 'GET', query, form, body, asBlob } = request
  const response = await fetch(withQuery(url, query), {
    method,
    ...(form ? { body: encodeFields(form), headers: formHeaders } : { body: sendable(body) }),
    // A browser holds a question back while the same one has no answer, unless it keeps no copy. Files
    // and pictures are worth one.
    cache: asBlob ? 'default' : 'no-store',
    signal,
  })
  return {
    status: response.status,
    body: (asBlob ? await response.blob() : parse(await response.text())) as T,
  }
}

/** A timer that comes later than this has slept with the phone: much may have happened since. ms */
const maxTimerDelay = 2000

/**
 * Resolves with every answer, whatever its status; rejects with an `HttpFailure` when there is none
 * in time.
 */
export const http = <T = unknown>(request: HttpRequest): Promise<HttpAnswer<T>> =>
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
      // The other one may still bring what it was sent for.
      if (answer?.status !== 200 && pending) return
      if (answer) resolve(answer)
      else fail('request:fail')
      end()
    }
    const repeat = () => {
      if (Date.now() < start + retryDelay + maxTimerDelay && mayRepeat()) void send()
    }
    const timer = setTimeout(() => {
      fail('request:fail timeout')
      end()
    }, timeout)
    const retryTimer = retryDelay ? setTimeout(repeat, retryDelay) : undefined
    void send()
  })
