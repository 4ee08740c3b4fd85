/*
 * Checks that edits on the profile page survive slow replies and overlapping uploads. Profile
 * requests and uploads stay pending until a test resolves them, so each test sets the order in
 * which replies arrive.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { UserRecord } from '@/records'
import { mountPage } from '../../../../tests/mountPage'
import UserInfo from './userInfo.vue'

/**
 * Collects one resolver for each refresh of the profile, oldest first.
 */
const answers = vi.hoisted(() => [] as ((profile: unknown) => void)[])
vi.mock('@/account/profile', () => ({
  ownProfile: () => undefined,
  refreshProfile: () => new Promise((resolve) => answers.push(resolve)),
}))
/**
 * One object replaces both modules; each import takes the function it needs from it.
 */
const server = vi.hoisted(() => ({ uploadAvatar: vi.fn(), changeOrToast: vi.fn() }))
vi.mock('@/account/avatar', () => server)
vi.mock('@/server/requestOrToast', () => server)
/** Fake pickers: the test decides what they pick. */
const { pickers, picker } = vi.hoisted(() => {
  // Filled when a fake picker renders, so a test can call an entry only after mounting the page.
  const pickers: Record<string, (value: string) => void> = {}
  const picker = (name: string) => ({
    default: (_: unknown, { emit }: { emit: (event: string, value: string) => void }) => {
      pickers[name] = (value) => emit('pick', value)
      return null
    },
  })
  return { pickers, picker }
})
vi.mock('@/components/people/AvatarPicker.vue', () => picker('picture'))
vi.mock('@/controls/BirthdayPicker.vue', () => picker('birthday'))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  actionSheet: async () => 1,
  modal: async () => true,
  toast: () => {},
}))

test("a late reply doesn't undo a change that was saved since", async () => {
  storage.set('canChangeSex', true)
  vi.spyOn($API.user, 'updateSex').mockResolvedValue({
    error: { errno: 200, errmsg: '', usermsg: '' },
  })
  const { host } = mountPage(UserInfo)
  const sex = () =>
    [...host.querySelectorAll<HTMLElement>('.van-cell')].find((cell) =>
      cell.textContent?.startsWith('性别'),
    )!
  sex().click()
  // The flag turns false once the change is saved. Only then does the first refresh answer, with a
  // profile that doesn't have the new value.
  await vi.waitFor(() => expect(storage.get('canChangeSex')).toBe(false))
  answers[0]({ userBase: { sex: 1 } } as UserRecord)
  // Lets the reply be processed and rendered first; otherwise the check could pass before the old
  // value had a chance to appear.
  await new Promise((resolve) => setTimeout(resolve))
  await nextTick()
  expect(sex().textContent).toContain('女')
})

test('a birthday is saved after all pending pictures, and keeps the last one', async () => {
  // The array is shared by the tests, so resolvers left by the previous one have to go.
  answers.length = 0
  const uploads: (() => void)[] = []
  server.uploadAvatar.mockImplementation(
    () => new Promise((resolve) => uploads.push(() => resolve({}))),
  )
  mountPage(UserInfo)
  pickers.picture('first')
  pickers.picture('second')
  pickers.birthday('2001-02-03')
  // Two pictures were picked, but the second upload must not start until the first has ended.
  await vi.waitFor(() => expect(uploads).toHaveLength(1))
  uploads[0]()
  await vi.waitFor(() => expect(uploads).toHaveLength(2))
  expect(server.uploadAvatar.mock.calls).toEqual([['first'], ['second']])
  // Counted before the last upload ends, so that the wait below notices a refresh requested after
  // it.
  const asked = answers.length
  uploads[1]()
  await vi.waitFor(() => expect(answers.length).toBeGreaterThan(asked))
  await nextTick()
  // Answers every refresh, old and new; resolving one that has already been answered has no
  // effect.
  answers.forEach((tell) => tell({ userBase: { nickName: 'me', cdnPortraitUrl: 'second' } }))
  await vi.waitFor(() => expect(server.changeOrToast).toHaveBeenCalled())
  expect(server.changeOrToast.mock.lastCall![1]).toMatchObject({
    portraitUrl: 'second',
    birthday: '2001-02-03',
  })
})
