import { $API } from '@/api'
import { toast } from '@/kit'
import { isAccepted, type TeamVoteRoleSet } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { useGame } from '@/store'

/** The host sets how many can play, and with which roles. He is told what became of it. */
export const changeRoomSize = async (config: {
  readonly max: number
  readonly roleData?: TeamVoteRoleSet
}) => {
  const game = useGame()
  const reply = await $API.game
    .changeRoomRole({ zId: game.roomId, roleConfig: JSON.stringify(config) })
    .catch(() => undefined)
  if (!reply) return void tellNoAnswer()
  const accepted = isAccepted(reply)
  if (accepted) game.setNumberLimit(config.max)
  toast(reply.error.usermsg || (accepted ? '设置成功' : '设置失败'))
}
