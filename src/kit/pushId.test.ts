/*
 * Runs `loadPushClientId` as on an Android phone and fires the push service's events by hand,
 * following the id from empty to the token to the device's own.
 */
import { expect, test, vi } from 'vitest'
import { loadPushClientId, pushClientId } from './pushId'

/**
 * `vi.mock` calls run before the imports, so the map that a factory fills must be hoisted as well.
 */
const events = vi.hoisted(() => new Map<string, (event: object) => unknown>())
vi.mock('@capacitor/push-notifications', () => ({
  PushNotifications: {
    addListener: async (name: string, listener: () => void) => void events.set(name, listener),
    register: async () => {},
  },
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'android' },
}))
vi.mock('./device', () => ({ devicePlugin: { getId: async () => ({ identifier: 'phone' }) } }))

test("the phone's id is that of the push service, or its own if the service fails", async () => {
  await loadPushClientId(true)
  expect(pushClientId()).toBe('')
  events.get('registration')!({ value: 'token' })
  expect(pushClientId()).toBe('token')
  // Awaited because this listener reads the device's id asynchronously, while the one for
  // `registration` sets the id at once.
  await events.get('registrationError')!({ error: 'SERVICE_NOT_AVAILABLE' })
  expect(pushClientId()).toBe('phone')
})
