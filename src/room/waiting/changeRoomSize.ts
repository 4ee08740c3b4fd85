import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted, type TeamVoteRoleSet } from '@/records'
import { toastNoReply } from '@/server/request'
import { useGame } from '@/store'

/** Changes the maximum number of players and, if given, the roles. Shows the result in a toast. */
export const changeRoomSize = async (config: {
  readonly max: number
  readonly roleData?: TeamVoteRoleSet
}) => {
  const game = useGame()
  const reply = await $API.game
    .changeRoomRole({ zId: game.roomId, roleConfig: JSON.stringify(config) })
    .catch(() => undefined)
  if (!reply) return void toastNoReply()
  const accepted = isAccepted(reply)
  if (accepted) game.setNumberLimit(config.max)
  toast(reply.error.usermsg || (accepted ? '设置成功' : '设置失败'))
}
