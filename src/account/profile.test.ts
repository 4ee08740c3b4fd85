/*
 * Checks how balances from replies that arrive out of order are merged, and what is kept when the
 * account changes. The mocked `getUserInfo` holds each reply back until a test releases it through
 * `answers`, so that requests can overlap. The number a request gets at its start, not the arrival
 * of its reply, decides which balance stays.
 */
import { expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import type { ApiReply, UserLists } from '@/records'
import { keepBalance, loadProfile, ownMoney, ownProfile } from './profile'

const error = { errno: 200, errmsg: '', usermsg: '' }
const answers: ((coinNum: number) => void)[] = []
const ask = async () => {
  const asked = new Promise<ApiReply<UserLists['profile']>>((resolve) =>
    answers.push((coinNum) => {
      const user = [{ userBase: {}, userAsset: { coinNum } }]
      resolve({ error, userList: { user } } as never)
    }),
  )
  vi.spyOn($API.user, 'getUserInfo').mockReturnValueOnce(asked)
  await loadProfile()
}

test.each<[string, () => void | Promise<void>]>([
  ['a purchase', () => keepBalance({ coinNum: 20 })],
  [
    'a newer request',
    async () => {
      const newer = ask()
      answers[2](20)
      await newer
    },
  ],
])(
  'a late reply does not bring back spent diamonds after the new balance has arrived with %s',
  async (_, spend) => {
    // Indexes count the calls of `ask` within one case: 0 is the first load, 1 the late one, and 2
    // the newer one in the second case.
    answers.length = 0
    storage.set('uid', 'me')
    const first = ask()
    answers[0](100)
    await first
    // `ask` numbers its request before it first waits, so this one is older than whatever `spend`
    // does, and its 100 loses to the 20.
    const late = ask()
    await spend()
    answers[1](100)
    await late
    expect(ownMoney().coinNum).toBe(20)

    const next = ask()
    // The last entry has index 2 or 3, depending on the case.
    answers.at(-1)!(70)
    await next
    expect(ownMoney().coinNum).toBe(70)
  },
)

test('a profile that arrives after the player has signed out is not stored', async () => {
  const user = [{ userBase: { nickName: '夜莺' }, userAsset: {} }]
  const reply = { error, userList: { user } } as never
  vi.spyOn($API.user, 'getUserInfo').mockResolvedValue(reply)
  storage.clear()
  storage.set('uid', 'me')
  expect(await loadProfile()).toEqual(user[0])
  expect(ownProfile()).toEqual(user[0])

  const late = loadProfile()
  storage.clear()
  expect(await late).toBeUndefined()
  expect(ownProfile()).toBeUndefined()
})

test('balances from a reply count even before the profile has arrived', () => {
  storage.clear()
  storage.set('uid', 'me')
  keepBalance({ coinNum: 5 })
  keepBalance({ goldCoinNum: 3 })
  expect(ownMoney()).toEqual({ coinNum: 5, goldCoinNum: 3 })
  storage.set('uid', 'you')
  expect(ownMoney()).toEqual({})
})
