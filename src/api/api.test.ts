import { beforeEach, expect, test, vi } from 'vitest'
import { sig } from '@/config'
import { storage } from '@/kit'
import { $API } from '.'

const http = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), http }))

/** What the last call sent. */
const sent = () => http.mock.lastCall?.[0].query ?? http.mock.lastCall?.[0].form

beforeEach(() => {
  http.mockResolvedValue({ status: 200, body: { error: { errno: 200 } } })
  storage.set('uid', 'me')
})

test('a call goes out in the name of the player, or of the account that its caller names', () => {
  void $API.game.getSpectateList(7)
  expect(sent()).toEqual({ sig, uId: 'me', gId: 7 })
  void $API.user.getUserInfo({ actionType: 'profile', yUId: 'you', uId: 'you' })
  expect(sent()).toEqual({ sig, uId: 'you', yUId: 'you', actionType: 'profile' })
})

test('what everybody may ask for never tells who asks', () => {
  for (const ask of [$API.game.getDownloadData, $API.myCommon.getSysFile, $API.user.getVersion]) {
    void ask()
    expect(sent()).not.toHaveProperty('uId')
  }
})
