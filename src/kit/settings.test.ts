/*
 * Checks that a browser without notifications shows the written explanation instead of asking for
 * a permission.
 */
import { expect, test, vi } from 'vitest'
import { openNotificationSettings } from './settings'

test('in a browser without notifications, the player reads how to open the settings', async () => {
  vi.stubGlobal('Notification', undefined)
  // The code tests with `in`, which also finds a property that is undefined, so the property
  // itself must go.
  Reflect.deleteProperty(window, 'Notification')
  await openNotificationSettings()
  expect(document.body.textContent).toContain('网站设置')
})
