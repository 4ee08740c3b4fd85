/**
 * Changes that must not be made twice, e.g. claims of rewards. After a lost reply, the next try
 * uses the same `requestId`: a server that recognises it returns the result of the first try.
 */
import { storage } from '@/kit'
import { isAccepted, type Replies } from '@/records'
import { serverDay } from './day'
import { recognisesRepeats } from './repeats'
import { type Method, newRequestId, type Params, quickRetry, requestChange } from './request'

const retryDelay = 1500

interface RetryOptions {
  readonly tries?: number
  /** Whether to try again, e.g. because the reply is still needed. */
  readonly isWanted?: () => boolean
  /** Called when no reply has arrived and a retry normally follows. */
  readonly onLoss?: () => void
}

/**
 * Sends a request, and repeats it if no reply arrives, by default once. All tries must have the
 * same `requestId` and account.
 */
export const retry = async <T>(
  ask: () => Promise<T>,
  { tries = 2, isWanted = () => true, onLoss }: RetryOptions = {},
): Promise<T> => {
  const player = storage.get('uid')
  // Don't retry for an account that has signed out.
  const goesOn = () => isWanted() && storage.get('uid') === player
  for (let tried = 1; ; tried++) {
    try {
      return await ask()
    } catch (failure) {
      if (tried >= tries || !goesOn()) throw failure
      onLoss?.()
      await new Promise((resolve) => setTimeout(resolve, retryDelay))
      if (!goesOn()) throw failure
    }
  }
}

interface PendingRequest {
  readonly content: string
  readonly requestId: string
  readonly since: number
}

/** Last request of each path, until its reply arrives. May contain passwords: never store it. */
const pendingRequests = new Map<string, PendingRequest>()

/**
 * Time after which the same `isShortLived` request counts as a new one, in ms: the player then
 * wants e.g. another SMS code.
 */
const shortLifetime = 60_000
const isShortLived = (path: keyof Replies) => ['sys/vcode', 'z/Createamuse'].includes(path)

/** Sends a change. The same change normally counts as a retry until a reply has arrived. */
export const requestOnce = async <Path extends keyof Replies>(
  path: Path,
  data: Params,
  method?: Method,
) => {
  const content = JSON.stringify(data)
  const last = pendingRequests.get(path)
  const since = Date.now()
  const isSame =
    last?.content === content && !(isShortLived(path) && since - last.since >= shortLifetime)
  const asked = isSame ? last : { content, requestId: newRequestId(), since }
  pendingRequests.set(path, asked)
  const change = { ...data, requestId: asked.requestId }
  const reply = await requestChange(path, change, method, quickRetry)
  if (pendingRequests.get(path) === asked) pendingRequests.delete(path)
  return reply
}

type Ids = Readonly<Record<string, string | undefined>>

/** Whether a claim is for an invite code. That reward is given once, some others every day. */
const isInvitation = (name: string) => name.startsWith('U/bindInviteCode ')
const pick = (ids: Ids, isWanted: (name: string) => boolean): Ids =>
  Object.fromEntries(Object.entries(ids).filter(([name]) => isWanted(name)))

/**
 * Request ids of claims without a reply, stored on the phone until the reply arrives or the player
 * signs out. Except for invite codes, they are kept only until the end of the day.
 */
const pendingRewards = {
  get(): Ids {
    const { day, ids = {} } = storage.get('unansweredRewards') || {}
    return day === serverDay() ? ids : pick(ids, isInvitation)
  },
  set: (ids: Ids) => storage.set('unansweredRewards', { day: serverDay(), ids }),
}

/** Whether a claim got no reply, so that the player may have the reward without knowing it. */
export const hasUnansweredClaim = (path: keyof Replies) =>
  Object.keys(pendingRewards.get()).some((name) => name.startsWith(`${path} `))

/**
 * Claims a reward. Until a reply arrives, further claims of this reward on the same day use the
 * same `requestId`. If no reply arrives and the server carries out each request only once, claims
 * it again: the player wants to see the reward.
 */
export const requestReward = async <Path extends keyof Replies>(path: Path, data: Params = {}) => {
  // The name is stored on the phone, so it must not contain the account key.
  const name = `${path} ${JSON.stringify({ ...data, uId: undefined })}`
  const requestId = pendingRewards.get()[name] ?? newRequestId()
  pendingRewards.set({ ...pendingRewards.get(), [name]: requestId })
  const change = { ...data, requestId }
  const start = Date.now()
  let isRepeated = false
  const claim = () =>
    requestChange(path, change, undefined, quickRetry).finally(() => {
      // After `retryDelay`, `quickRetry` has already repeated the claim: don't repeat it again.
      isRepeated = Date.now() >= start + quickRetry.retryDelay
    })
  const reply = await retry(claim, { isWanted: () => !isRepeated && recognisesRepeats('api') })
  const endsAll = isInvitation(name) && isAccepted(reply)
  const isOver = (other: string) => other === name || (endsAll && isInvitation(other))
  pendingRewards.set(pick(pendingRewards.get(), (other) => !isOver(other)))
  return reply
}
