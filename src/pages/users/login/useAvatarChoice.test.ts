/*
 * Tests how `useAvatarChoice` handles overlapping, failed and refused uploads. The file upload and
 * the request that registers the picture are mocked, while `uploadAvatar` between them is real.
 * Uploads stay open in `uploads`, in the order they began, until a test ends them, which lets
 * replies arrive in any order.
 */
import { expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { uploadAvatar } from '@/account/avatar'
import { toast } from '@/kit'
import { changeOrToast } from '@/server/requestOrToast'
import { useAvatarChoice } from './useAvatarChoice'

const uploads = vi.hoisted(() => [] as { path: string; end: (failed?: boolean) => void }[])

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: vi.fn() }))
vi.mock('@/api/upload-pictures/Cos', () => ({
  uploadFileToTencentClound: (_name: string, path: string) =>
    new Promise((resolve, reject) =>
      uploads.push({
        path,
        // `end()` succeeds with an address made from the path; `end(true)` fails like a lost
        // connection.
        end: (failed) => (failed ? reject(new Error()) : resolve(`host/${path}`)),
      }),
    ),
}))
vi.mock('@/server/requestOrToast', () => ({
  changeOrToast: vi.fn(async (_path: string, { picKey }: { picKey: string }) => {
    // Drops the key's first character, so that the reply names the uploaded path, as in `key of
    // mine.jpg`.
    const path = picKey.slice(1)
    return { error: { errno: 200 }, picKey: `key of ${path}`, picUrl: `url of ${path}` }
  }),
}))

test('a late reply replaces no newer choice, and the avatar stays when the page is shown again', async () => {
  uploads.length = 0
  // Gives the composable an active effect scope, as a component's setup would.
  const avatar = effectScope().run(useAvatarChoice)!
  const first = avatar.start()
  const own = avatar.upload('mine.jpg')
  // The newer upload ends first. The random picture's reply then comes late and must be dropped.
  uploads[1].end()
  await own
  uploads[0].end()
  await first
  // Does nothing, since a picture is shown already; hence still two uploads.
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
  // The page keeps showing the address it was given, while the profile gets the one from the
  // server's reply.
  expect(await avatar.result()).toMatchObject({ portraitUrl: 'url of /static/a.jpg' })
})

test("with a random avatar, the profile doesn't wait for an earlier upload", async () => {
  uploads.length = 0
  const avatar = effectScope().run(useAvatarChoice)!
  void avatar.upload('mine.jpg')
  void avatar.pickRandom(1)
  // Neither upload ever ends, so this would hang if `result` still waited for the player's own
  // picture.
  expect(await avatar.result()).toMatchObject({ portraitUrl: avatar.portraitUrl.value })
})

type AvatarChoice = ReturnType<typeof useAvatarChoice>
test.each<[string, boolean, (avatar: AvatarChoice) => Promise<unknown>]>([
  ['a picture that a new player has chosen', true, (avatar) => avatar.upload('mine.jpg')],
  ['a picture that a player has chosen later', true, () => uploadAvatar('mine.jpg')],
  ['a random picture', false, (avatar) => avatar.start()],
])('if the server refuses %s, the player sees its message: %s', async (_, isShown, choose) => {
  uploads.length = 0
  vi.mocked(toast).mockClear()
  const error = { errno: 500, errmsg: '', usermsg: '图片违规' }
  // Refuses the next registration only. The upload itself succeeds, so the message comes from the
  // server's reply.
  vi.mocked(changeOrToast).mockResolvedValueOnce({ error })
  const choice = choose(effectScope().run(useAvatarChoice)!)
  uploads[0].end()
  await choice
  // Exactly one toast may appear: the notice about a missing network must not follow the refusal.
  expect(vi.mocked(toast).mock.calls).toEqual(isShown ? [['图片违规']] : [])
})
