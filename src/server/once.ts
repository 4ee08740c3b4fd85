/**
 * For what the server does once and refuses the second time: whoever tries again after a lost answer
 * asks under the same `requestId`, and hears what was done.
 */
import { storage } from '@/kit'
import { isAccepted, type Replies } from '@/records'
import { serverDay } from './day'
import { doesOnce } from './repeats'
import { type Method, newRequestId, type Params, quickRetry, requestChange } from './request'

const pause = 1500

interface RetryOptions {
  readonly tries?: number
  /** Whether somebody still waits for the answer. */
  readonly isWanted?: () => boolean
  /** No answer came, and it is asked for again. */
  readonly onLoss?: () => void
}

/**
 * Asks again by itself when no answer came. All tries must carry the same `requestId` and account.
 */
export const retry = async <T>(
  ask: () => Promise<T>,
  { tries = 2, isWanted = () => true, onLoss }: RetryOptions = {},
): Promise<T> => {
  const player = storage.get('uid')
  // Nobody waits for an account that has gone.
  const goesOn = () => isWanted() && storage.get('uid') === player
  for (let tried = 1; ; tried++) {
    try {
      return await ask()
    } catch (failure) {
      if (tried >= tries || !goesOn()) throw failure
      onLoss?.()
      await new Promise((resolve) => setTimeout(resolve, pause))
      if (!goesOn()) throw failure
    }
  }
}

interface Wish {
  readonly wish: string
  readonly requestId: string
  readonly since: number
}

/** What was last asked for and has no answer yet. Never written down: codes and passwords are in it. */
const lastWishes = new Map<string, Wish>()

/** After this time the player wants another SMS, and not the party room that has closed. ms */
const freshness = 60_000
const isFleeting = (path: keyof Replies) => ['sys/vcode', 'z/Createamuse'].includes(path)

/** The same again is the same request until an answer comes; something else is a new one. */
export const requestOnce = async <Path extends keyof Replies>(
  path: Path,
  data: Params,
  method?: Method,
) => {
  const wish = JSON.stringify(data)
  const last = lastWishes.get(path)
  const since = Date.now()
  const isSame = last?.wish === wish && !(isFleeting(path) && since - last.since >= freshness)
  const asked = isSame ? last : { wish, requestId: newRequestId(), since }
  lastWishes.set(path, asked)
  const change = { ...data, requestId: asked.requestId }
  const reply = await requestChange(path, change, method, quickRetry)
  if (lastWishes.get(path) === asked) lastWishes.delete(path)
  return reply
}

type Ids = Readonly<Record<string, string | undefined>>

/** A reward may come again tomorrow, but nobody is invited twice. */
const isInvitation = (name: string) => name.startsWith('U/bindInviteCode ')
const pick = (ids: Ids, isWanted: (name: string) => boolean): Ids =>
  Object.fromEntries(Object.entries(ids).filter(([name]) => isWanted(name)))

/** The rewards of today that were asked for and have no answer yet. They outlive the app. */
const unanswered = {
  get(): Ids {
    const { day, ids = {} } = storage.get('unansweredRewards') || {}
    return day === serverDay() ? ids : pick(ids, isInvitation)
  },
  set: (ids: Ids) => storage.set('unansweredRewards', { day: serverDay(), ids }),
}

/** Whether a reward of this kind may have come without the player's knowing. */
export const hasUnanswered = (path: keyof Replies) =>
  Object.keys(unanswered.get()).some((name) => name.startsWith(`${path} `))

/**
 * The same for a reward. Each stands for itself, and tomorrow's is another one. Where that does no harm
 * it is asked for once more before a loss is told: the player wants to know what he got.
 */
export const requestReward = async <Path extends keyof Replies>(path: Path, data: Params = {}) => {
  // The account key has no place in a name that is written down.
  const name = `${path} ${JSON.stringify({ ...data, uId: undefined })}`
  const requestId = unanswered.get()[name] ?? newRequestId()
  unanswered.set({ ...unanswered.get(), [name]: requestId })
  const change = { ...data, requestId }
  // A line that hangs has had its second try by the time it is given up.
  const end = Date.now() + quickRetry.retryDelay
  const reply = await retry(() => requestChange(path, change, undefined, quickRetry), {
    isWanted: () => Date.now() < end && doesOnce('api'),
  })
  const endsAll = isInvitation(name) && isAccepted(reply)
  const isOver = (other: string) => other === name || (endsAll && isInvitation(other))
  unanswered.set(pick(unanswered.get(), (other) => !isOver(other)))
  return reply
}
