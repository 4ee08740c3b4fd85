/*
 * Tests how the forms for founding and changing a family treat picture uploads. Each upload is a
 * promise whose resolver lands in `uploads`, so a test decides when and in which order uploads
 * end. `choose` picks a picture and waits until its upload has begun.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type Component, createApp, nextTick } from 'vue'
import { $API } from '@/api'
import FoundFamily from './bianji/bianji.vue'
import FamilySettings from './detail/components/FamilySettings.vue'

const uploads = vi.hoisted(() => [] as ((location: string) => void)[])
vi.mock('@/api/upload-pictures/Cos', () => ({
  uploadFileToTencentClound: () => new Promise((resolve) => uploads.push(resolve)),
}))
vi.mock('@/account/avatar', () => ({ pickPicture: async () => '/a.jpg' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  actionSheet: async () => 1,
  toast: () => {},
}))
// Empties the array in place, because the upload mock keeps a reference to it.
beforeEach(() => void (uploads.length = 0))

const open = (page: Component, props = {}) => {
  const host = document.createElement('div')
  createApp(page, props).mount(host)
  return {
    save: host.querySelector<HTMLButtonElement>('.primary')!,
    async choose() {
      const count = uploads.length
      host.querySelector<HTMLElement>('.picture')!.click()
      await vi.waitFor(() => expect(uploads).toHaveLength(count + 1))
      await nextTick()
    },
  }
}
const settings = { info: { family_name: '夜莺' } }

test.each([
  ['created', FoundFamily, {}],
  ['changed', FamilySettings, settings],
])('no family can be %s while a picture is uploading', async (_, page, props) => {
  const { save, choose } = open(page, props)
  // The second turn shows that the button is locked again for a further upload, not just for the
  // first.
  for (const turn of [0, 1]) {
    await choose()
    expect(save.disabled).toBe(true)
    uploads[turn]('host/new.jpg')
    await vi.waitFor(() => expect(save.disabled).toBe(false))
  }
})

test('a family gets the picture that was chosen last, even if an earlier upload ends later', async () => {
  // The request never ends, since only its argument matters here.
  const update = vi.spyOn($API.jiazu, 'update').mockReturnValue(new Promise(() => {}))
  const { save, choose } = open(FamilySettings, settings)
  await choose()
  await choose()
  uploads[1]('host/new.jpg')
  await nextTick()
  // The older upload ends last, yet its address must not replace the newer one.
  uploads[0]('host/old.jpg')
  await vi.waitFor(() => expect(save.disabled).toBe(false))
  save.click()
  expect(update.mock.calls[0][0]).toMatchObject({ family_image: 'host/new.jpg' })
})
