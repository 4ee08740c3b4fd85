/** A fault that the servers simulate for requests whose path contains `path` (in lower case). */
interface Fault {
  readonly path: string
  /** Error code in the reply, or HTTP status of an empty reply. */
  readonly errno?: number
  readonly status?: number
  readonly text?: string
  /** Whether the server carries out the request, and only its reply is lost. */
  readonly isAfter?: boolean
  /** Whether no reply arrives, while the connection stays open. */
  readonly hangs?: boolean
  /** Number of requests that still get this fault. */
  times: number
}

export const switches = {
  latency: [] as { readonly path: string; readonly ms: number }[],
  faults: [] as Fault[],
  /** Probability that a request or push fails because the servers cut the connection. */
  dropRate: 0,
  /** Real time in epoch ms until which the game and messaging servers don't reply. */
  downUntil: 0,
  /** Whether seated players who ask to watch before a game lose their seat. */
  unseatsSpectators: false,
  /** Whether the servers refuse a request to leave a room that the player has already left. */
  refusesSecondLeave: false,
  /** Whether new players from WeChat, QQ or Apple need a phone number. */
  bindPhone: true,
  /** Whether WeChat and Alipay carry out the payments that they accept. */
  paymentReady: true,
  /** Whether players get notices about offers and rewards at their first connection of a day. */
  loginNotices: false,
  /** Whether repeated requests are carried out again. Replies then lack `requestId`. */
  forgetsRequests: false,
  /** Fields that replace those of the version reply. */
  version: {} as Record<string, unknown>,
}

const initial = structuredClone(switches)

export const resetSwitches = (): void => void Object.assign(switches, structuredClone(initial))

/** Changes switches, and makes the new values the default after a reset. */
export const setDefaultSwitches = (changes: Partial<typeof switches>): void => {
  Object.assign(initial, changes)
  resetSwitches()
}

export const isDown = (): boolean => Date.now() < switches.downUntil

export const shouldDrop = (): boolean => Math.random() < switches.dropRate

export const latencyOf = (path: string): number =>
  switches.latency.filter((entry) => path.includes(entry.path)).at(-1)?.ms ?? 0

export function nextFault(path: string): Fault | undefined {
  const fault = switches.faults.find((entry) => entry.times > 0 && path.includes(entry.path))
  if (fault) fault.times -= 1
  return fault
}
