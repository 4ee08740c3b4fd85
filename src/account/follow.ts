import { $API } from '@/api'
import { storage, toast } from '@/kit'
import { ApiErrno } from '@/records'

/** Follows a player by his public id; a refusal is silent and leaves the button. */
export const followUser = async (tolvaneId: number): Promise<boolean> => {
  const reply = await $API.game
    .interest({ uId: storage.get('uid'), yUId: tolvaneId, actionType: 'add' })
    .catch(() => undefined)
  const followed = reply?.error.errno === ApiErrno.ok
  if (followed) toast('关注成功')
  return followed
}
