import { expect, test, vi } from 'vitest'
import { openNotificationSettings } from './settings'

test('a browser without notifications, as on an iPhone, is told the way', async () => {
  vi.stubGlobal('Notification', undefined)
  Reflect.deleteProperty(window, 'Notification')
  await openNotificationSettings()
  expect(document.body.textContent).toContain('网站设置')
})
