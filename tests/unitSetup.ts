import { afterAll, vi } from 'vitest'

// A busy machine takes its time: only what never comes fails.
const { waitFor } = vi
vi.waitFor = (callback, options = { timeout: 10_000 }) => waitFor(callback, options)

// Vue drops a click in the millisecond in which its button appeared, and only tests are so fast. It
// tells by this mark of the event.
Object.assign(Event.prototype, { _vts: Infinity })

// Unit tests have no server of the app: what none of them answers gets no answer, also where a
// program listens at the address of their pages.
if (globalThis.location) {
  const { fetch } = globalThis
  globalThis.fetch = async (...request) => {
    const { origin } = new URL(`${request[0]}`, location.href)
    if (origin === location.origin) throw new TypeError('Unit tests have no server')
    return fetch(...request)
  }

  // A page takes its timers along. Those of Node go on without one: a message that closes only then
  // fails, which a busy machine has the time to see.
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
