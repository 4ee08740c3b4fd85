import { $API } from '@/api'
import { toast } from '@/kit'
import { ApiErrno } from '@/records'

/** Follows a player by his public id; a refusal is silent and leaves the button. */
export const followUser = async (tolvaneId: number): Promise<boolean> => {
  const reply = await $API.game
    .interest({ yUId: tolvaneId, actionType: 'add' })
    .catch(() => undefined)
  const followed = reply?.error.errno === ApiErrno.ok
  if (followed) toast('关注成功')
  return followed
}
