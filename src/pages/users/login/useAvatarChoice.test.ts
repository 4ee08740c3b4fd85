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

test('a late answer never replaces a newer choice, and showing the page again changes nothing', async () => {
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

test('a failed upload of an own picture keeps the old avatar', async () => {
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

test('a drawn avatar waits for no picture that was chosen before', async () => {
  uploads.length = 0
  const avatar = effectScope().run(useAvatarChoice)!
  void avatar.upload('mine.jpg')
  void avatar.pickRandom(1)
  expect(await avatar.result()).toMatchObject({ portraitUrl: avatar.portraitUrl.value })
})
