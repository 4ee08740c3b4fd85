import { afterAll, vi } from 'vitest'

// Wait longer than by default: a test must not fail only because the machine is slow.
const { waitFor } = vi
vi.waitFor = (callback, options = { timeout: 10_000 }) => waitFor(callback, options)

// Vue ignores an outer element's click handler that was added in the same millisecond in which an
// inner element handled the click, and tests can be that fast. Vue takes that time from `_vts`.
Object.assign(Event.prototype, { _vts: Infinity })

// Unit tests have no server. Requests that a test doesn't handle must fail, even if some program on
// the machine would reply at this address.
if (globalThis.location) {
  const { fetch } = globalThis
  globalThis.fetch = async (...request) => {
    const { origin } = new URL(`${request[0]}`, location.href)
    if (origin === location.origin) throw new TypeError('Unit tests have no server')
    return fetch(...request)
  }

  // In a browser, timers end with the page, but in Node they continue. E.g. a toast that closes
  // after the end of the tests would cause an error.
  const { setTimeout } = globalThis
  const timers: ReturnType<typeof setTimeout>[] = []
  const startTimer = (...timer: Parameters<typeof setTimeout>) => {
    const started = setTimeout(...timer)
    timers.push(started)
    return started
  }
  globalThis.setTimeout = Object.assign(startTimer, setTimeout)
  afterAll(() => timers.forEach(clearTimeout))
}
