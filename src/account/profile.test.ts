import { expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { loadProfile, ownProfile } from './profile'

test('a profile that arrives after the player signed out leaves nothing behind', async () => {
  const error = { errno: 200, errmsg: '', usermsg: '' }
  const user = [{ userBase: { nickName: '夜莺' } }]
  const reply = { error, userList: { user } } as never
  vi.spyOn($API.user, 'getUserInfo').mockResolvedValue(reply)
  storage.set('uid', 'me')
  expect(await loadProfile()).toEqual(user[0])
  expect(ownProfile()).toEqual(user[0])

  const late = loadProfile()
  storage.clear()
  expect(await late).toBeUndefined()
  expect(ownProfile()).toBeUndefined()
})
