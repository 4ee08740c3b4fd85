import { expect, test, vi } from 'vitest'
import { onNetworkChange } from './network'

test("an older check doesn't report a restored connection as lost", async () => {
  let fail = () => {}
  vi.spyOn(globalThis, 'fetch').mockReturnValue(
    new Promise((_, reject) => (fail = () => reject(new TypeError('network error')))),
  )
  const onChange = vi.fn()
  const stop = onNetworkChange(({ isConnected }) => onChange(isConnected))
  // Repeat the events until the plugin listens: it must load its code for browsers first.
  await vi.waitFor(() => {
    dispatchEvent(new Event('offline'))
    dispatchEvent(new Event('online'))
    expect(onChange).toHaveBeenCalledWith(true)
  })
  fail()
  await new Promise((resolve) => setTimeout(resolve))
  expect(onChange).not.toHaveBeenCalledWith(false)
  stop()
})
