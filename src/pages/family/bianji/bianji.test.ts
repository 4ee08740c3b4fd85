/*
 * Picks two pictures in turn on the form for a new family and checks that its main button is
 * disabled during each upload and enabled after it.
 */
import { expect, test, vi } from 'vitest'
import { createApp, nextTick } from 'vue'
import FoundFamily from './bianji.vue'

const upload = vi.hoisted(() => ({ end: undefined as ((location: string) => void) | undefined }))
vi.mock('@/api/upload-pictures/Cos', () => ({
  uploadFileToTencentClound: () => new Promise((resolve) => (upload.end = resolve)),
}))
vi.mock('@/account/avatar', () => ({ pickPicture: async () => '/a.jpg' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  actionSheet: async () => 1,
}))

test('nobody founds a family with the earlier picture while another one is on its way', async () => {
  const host = document.createElement('div')
  createApp(FoundFamily).mount(host)
  const apply = host.querySelector<HTMLButtonElement>('.primary')!
  for (const location of ['first', 'second']) {
    // Without this, the wait in the second round would end at once on the resolver of the first
    // upload. The second round matters most, because an earlier picture is already there.
    upload.end = undefined
    host.querySelector<HTMLElement>('.picture')!.click()
    await vi.waitFor(() => expect(upload.end).toBeTruthy())
    await nextTick()
    expect(apply.disabled).toBe(true)
    upload.end!(location)
    await vi.waitFor(() => expect(apply.disabled).toBe(false))
  }
})
