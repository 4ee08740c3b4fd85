/*
 * Changes a family's picture in the settings and tries to save during the upload and after it. The
 * test ends the upload itself, which makes the moment in between last as long as needed.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import { $API } from '@/api'
import type { Family } from '@/records'
import FamilySettings from './components/FamilySettings.vue'

const upload = vi.hoisted(() => ({ end: undefined as ((location: string) => void) | undefined }))
vi.mock('@/api/upload-pictures/Cos', () => ({
  uploadFileToTencentClound: () => new Promise((resolve) => (upload.end = resolve)),
}))
vi.mock('@/account/avatar', () => ({ pickPicture: async () => '/a.jpg' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  actionSheet: async () => 1,
  toast: () => {},
}))

test('a family is saved with its new picture, not before that has arrived', async () => {
  // The update never settles, so nothing that follows a successful save runs in this test.
  const update = vi.spyOn($API.jiazu, 'update').mockReturnValue(new Promise(() => {}))
  const host = document.createElement('div')
  createApp(FamilySettings, { info: { family_name: '夜莺' } as Family }).mount(host)
  const save = host.querySelector<HTMLButtonElement>('.primary')!
  host.querySelector<HTMLElement>('.picture')!.click()
  await vi.waitFor(() => expect(upload.end).toBeTruthy())
  // The picture is still on its way, so this click must not send anything.
  save.click()
  expect(update).not.toHaveBeenCalled()
  upload.end!('host/new.jpg')
  await vi.waitFor(() => expect(save.disabled).toBe(false))
  save.click()
  // Reads the first call, which proves that no earlier save went out without the new picture.
  expect(update.mock.calls[0][0]).toMatchObject({ family_image: 'host/new.jpg' })
})
