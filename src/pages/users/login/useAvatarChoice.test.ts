import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { useAvatarChoice } from './useAvatarChoice'

const uploads = vi.hoisted(() => [] as { path: string; end: (failed?: boolean) => void }[])

vi.mock('@/kit', () => ({ toast: vi.fn() }))
vi.mock('@/config', () => ({ $config: { imgUrl: '/static/' } }))
vi.mock('@/account/avatar', () => ({
  uploadAvatar: (path: string) =>
    new Promise((resolve, reject) => {
      const reply = { picKey: `key of ${path}`, picUrl: `url of ${path}` }
      uploads.push({ path, end: (failed) => (failed ? reject(new Error()) : resolve(reply)) })
    }),
}))

test('a late reply replaces no newer choice, and the avatar stays when the page is shown again', async () => {
  uploads.length = 0
  const avatar = effectScope().run(useAvatarChoice)!
  const first = avatar.start()
  const own = avatar.upload('mine.jpg')
  uploads[1].end()
  await own
  uploads[0].end()
  await first
  await avatar.start()
  expect(uploads).toHaveLength(2)
  expect(avatar.portraitUrl.value).toBe('url of mine.jpg')
  expect(await avatar.result()).toEqual({
    portraitKey: 'key of mine.jpg',
    portraitUrl: 'url of mine.jpg',
  })
})

test('if the upload of a picture fails, the old avatar stays', async () => {
  uploads.length = 0
  const avatar = effectScope().run(useAvatarChoice)!
  const first = avatar.start('/static/a.jpg')
  uploads[0].end()
  await first
  const own = avatar.upload('mine.jpg')
  uploads[1].end(true)
  await own
  expect(avatar.uploading.value).toBe(false)
  expect(avatar.portraitUrl.value).toBe('/static/a.jpg')
  expect(await avatar.result()).toMatchObject({ portraitUrl: 'url of /static/a.jpg' })
})

test("with a random avatar, the profile doesn't wait for an earlier upload", async () => {
  uploads.length = 0
  const avatar = effectScope().run(useAvatarChoice)!
  void avatar.upload('mine.jpg')
  void avatar.pickRandom(1)
  expect(await avatar.result()).toMatchObject({ portraitUrl: avatar.portraitUrl.value })
})
