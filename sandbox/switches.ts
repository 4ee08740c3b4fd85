/** Misbehaviour on demand. Paths are matched as parts of the address, in lower case. */
interface Fault {
  readonly path: string
  /** an outcome code in the envelope, or an HTTP status without a body */
  readonly errno?: number
  readonly status?: number
  readonly text?: string
  /** the server does its work first, and only the answer is lost */
  readonly isAfter?: boolean
  /** no answer comes, and the line stays open */
  readonly hangs?: boolean
  /** how many more requests it hits */
  times: number
}

export const switches = {
  latency: [] as { readonly path: string; readonly ms: number }[],
  faults: [] as Fault[],
  /** chance that a request or a pushed frame ends in a cut connection */
  dropRate: 0,
  /** wall-clock time until which the servers answer nobody */
  downUntil: 0,
  /** whether a waiting player who asks to watch loses his seat */
  unseatsSpectators: false,
  /** whether who has left already is refused when he leaves again */
  refusesSecondLeave: false,
  /** whether a new WeChat, QQ or Apple identity needs a phone number */
  bindPhone: true,
  /** whether WeChat and Alipay carry out what they took */
  paymentReady: true,
  /** whether the day's first connection brings the notices of the lobby */
  loginNotices: false,
  /** requests that come again are done again, and no reply returns a `requestId` */
  forgetsRequests: false,
  /** replaces fields of the version reply */
  version: {} as Record<string, unknown>,
}

const initial = structuredClone(switches)

export const resetSwitches = (): void => void Object.assign(switches, structuredClone(initial))

/** From now on this is normal, also after a reset. */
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
