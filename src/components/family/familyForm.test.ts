/*
 * Starts two uploads in `FamilyForm` and finishes the newer one first, to check that the older
 * reply doesn't replace it. `uploads` collects the resolvers in the order in which the uploads
 * begin.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import FamilyForm from './FamilyForm.vue'

const uploads = vi.hoisted(() => [] as ((location: string) => void)[])
vi.mock('@/api/upload-pictures/Cos', () => ({
  uploadFileToTencentClound: () => new Promise((resolve) => uploads.push(resolve)),
}))
vi.mock('@/account/avatar', () => ({ pickPicture: async () => '/a.jpg' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  actionSheet: async () => 1,
}))

test('the picture that was chosen last stays, whichever comes first', async () => {
  const picture = ref('')
  const host = document.createElement('div')
  createApp(FamilyForm, {
    name: '',
    notice: '',
    picture: '',
    'onUpdate:picture': (location: string) => (picture.value = location),
  }).mount(host)
  const choose = async () => {
    const count = uploads.length
    host.querySelector<HTMLElement>('.picture')!.click()
    // Picking is asynchronous, so wait until the upload has begun; otherwise `uploads[1]` might
    // not exist yet.
    await vi.waitFor(() => expect(uploads).toHaveLength(count + 1))
  }
  await choose()
  await choose()
  uploads[1]('new')
  await nextTick()
  uploads[0]('old')
  // Gives the late reply time to take effect, or the check could pass too early.
  await new Promise((resolve) => setTimeout(resolve))
  expect(picture.value).toBe('new')
})
