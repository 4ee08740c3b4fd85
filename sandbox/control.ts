/*
 * Steers the running sandbox by URL. The path picks a function in `control`, the query becomes its
 * parameters, which all arrive as texts, and the function changes the shared switches or the
 * clock, or acts on the sockets. A successful call answers with the clock speed and all switches,
 * so a call without a name just reads the state.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Push } from '../src/records'
import { clockSpeed, setClockSpeed, skipTime } from './clock'
import { sendJson } from './http'
import { dropConnections, push } from './sockets'
import { resetSwitches, switches } from './switches'
import { byTolvaneId, players } from './world'

type Params = Readonly<Record<string, string | undefined>>

/**
 * `{"a":1}` becomes an object and `12` a number. Text that isn't JSON stays as it is, and a
 * missing value becomes an empty text.
 */
const jsonOrText = (text: string | undefined): unknown => {
  try {
    return JSON.parse(text ?? '')
  } catch {
    return text ?? ''
  }
}

/** Switches for tests: functions, and addresses `/sandbox/NAME?…`. The README describes them. */
export const control = {
  clock({ speed, days }: Params) {
    if (days) skipTime(Number(days) * 24 * 3600_000)
    if (speed === undefined) return
    // Written as a negation so that NaN, from a text such as `fast`, is refused too. Days given in
    // the same call have already been skipped by then.
    if (!(Number(speed) > 0)) throw new Error('speed must be above 0')
    setClockSpeed(Number(speed))
  },
  pay: ({ ready = '1' }: Params) => void (switches.paymentReady = ready === '1'),
  notices: ({ on = '1' }: Params) => void (switches.loginNotices = on === '1'),
  latency: ({ ms = '0', path = '' }: Params) =>
    void switches.latency.push({ path: path.toLowerCase(), ms: Number(ms) }),
  // `errno` and `status` must stay undefined if missing, since `Number(undefined)` would give NaN.
  fail: ({ path = '', errno, status, text, after, hang, times = '1' }: Params) =>
    void switches.faults.push({
      path: path.toLowerCase(),
      errno: errno === undefined ? undefined : Number(errno),
      status: status === undefined ? undefined : Number(status),
      text,
      isAfter: after === '1',
      hangs: hang === '1',
      times: Number(times),
    }),
  // Without a rate, cuts the connections once; with one, it only stores the rate.
  drop({ rate }: Params) {
    if (rate === undefined) dropConnections()
    else switches.dropRate = Number(rate)
  },
  down({ ms = '5000' }: Params) {
    // The end is a real time from `Date.now()`, not a time of the sandbox clock.
    switches.downUntil = Date.now() + Number(ms)
    dropConnections()
  },
  push({ tolvaneId, event = '', code = '200', content, young_limit }: Params) {
    // Without an ID the push goes to all players; an ID that yields no player is skipped below.
    const receivers = tolvaneId ? [byTolvaneId(tolvaneId)] : [...players.values()]
    for (const player of receivers)
      if (player)
        push(player, {
          event,
          code: Number(code),
          content: jsonOrText(content),
          ...(young_limit === '0' && { young_limit: 0 }),
        } as Push)
  },
  /** Simulates servers with fewer features or stricter rules. Missing parameters change nothing. */
  servers({ forgets, seats, leaving }: Params) {
    if (forgets) switches.forgetsRequests = forgets === '1'
    if (seats) switches.unseatsSpectators = seats === '1'
    if (leaving) switches.refusesSecondLeave = leaving === '1'
  },
  version: (fields: Params) => void Object.assign(switches.version, fields),
  bindphone: ({ on = '1' }: Params) => void (switches.bindPhone = on === '1'),
  reset() {
    resetSwitches()
    setClockSpeed(1)
  },
} satisfies Record<string, (params: Params) => void>

export function serveControl(request: IncomingMessage, response: ServerResponse): void {
  const url = new URL(request.url ?? '/', 'http://sandbox')
  // `/sandbox/fail` gives `fail`, while `/sandbox/` and `/sandbox` give an empty name.
  const name = url.pathname.slice('/sandbox/'.length)
  if (name && !Object.hasOwn(control, name)) return void response.writeHead(404).end()
  try {
    if (name) control[name as keyof typeof control](Object.fromEntries(url.searchParams))
    sendJson(response, { speed: clockSpeed(), ...switches })
  } catch (error) {
    response.writeHead(400).end(String(error))
  }
}
