import { expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { knownDiamonds, loadProfile } from '@/account/profile'
import { storage } from '@/kit'
import type { ActivityBox } from '@/records'
import { useActivityBoxes } from './useActivityBoxes'

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
vi.mock('@/server/endpoint', () => ({ askEndpoint: async () => ok }))

it('knows the balance anew after a chest, or a lost purchase would be judged by the old one', async () => {
  storage.set('uid', 'me')
  const userAsset = { coinNum: 100, goldCoinNum: 0 }
  vi.spyOn($API.user, 'getUserInfo').mockImplementation(async () => {
    const user = [{ userBase: {}, userAsset: { ...userAsset } }]
    return { ...ok, userList: { user } } as never
  })
  await loadProfile()
  userAsset.coinNum += 40
  await useActivityBoxes().claim({ boxId: 1, rewardStatus: 0 } as ActivityBox)
  await vi.waitFor(() => expect(knownDiamonds()).toBe(140))
})
