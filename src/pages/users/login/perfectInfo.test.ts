/*
 * Mounts the profile page three times, as a known player, as a newcomer and after the newcomer has
 * saved, and counts uploads, page changes and session starts. The mocks are never reset, so the
 * counts add up over the whole test.
 */
import { expect, test, vi } from 'vitest'
import { storage } from '@/kit'
import { mountPage } from '../../../../tests/mountPage'
import PerfectInfo from './perfectInfo.vue'

const { startSession, uploadAvatar, openPage } = vi.hoisted(() => ({
  startSession: vi.fn(),
  uploadAvatar: vi.fn(async () => ({ picKey: 'key', picUrl: 'url' })),
  openPage: vi.fn(),
}))
vi.mock('@/app/session', () => ({ startSession }))
vi.mock('@/account/avatar', () => ({ uploadAvatar }))
vi.mock('@/account/profile', () => ({ refreshProfile: vi.fn(), fetchProfile: vi.fn() }))
vi.mock('@/api', () => ({ $API: {}, report: vi.fn() }))
vi.mock('@/server/requestOrToast', () => ({
  changeOrToast: async () => ({ error: { errno: 200 }, user: { userBase: { nickName: '夜莺' } } }),
}))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  switchTab: openPage,
}))

const open = () => mountPage(PerfectInfo).host

test('only a new player gets a new portrait, and reconnects when the profile is stored', async () => {
  // Checks the order from inside the mock: when the session starts, the saved profile must already
  // be in storage.
  startSession.mockImplementation(() => expect(storage.get('userInfo')).toBeTruthy())
  open()
  // Without `isNewcomer` the page leaves for a tab at once and uploads nothing.
  expect(openPage).toHaveBeenCalledTimes(1)
  expect(uploadAvatar).not.toHaveBeenCalled()

  storage.set('isNewcomer', true)
  const page = open()
  expect(uploadAvatar).toHaveBeenCalledTimes(1)
  // If the player chooses no sex, the one that the page shows is saved.
  expect(page.querySelector('[aria-pressed=true]')?.textContent).toContain('男')
  page.querySelector<HTMLElement>('.submit')!.click()
  await vi.waitFor(() => expect(openPage).toHaveBeenCalledTimes(2))
  expect(startSession).toHaveBeenCalledTimes(1)

  // Saving has ended the registration, so the page no longer treats the player as new and the
  // upload count stays at 1.
  open()
  expect(uploadAvatar).toHaveBeenCalledTimes(1)
})
