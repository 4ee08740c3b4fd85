import { report } from '@/api'
import { useGame } from '@/store'
import { shareRoom } from '@/room/people/shareRoom'
import type { ResultKind } from './resultKind'

/** Invites a WeChat chat to the next game. Reports `event` only if the invitation was shared. */
export const inviteToNextGame = async (
  { kind, game }: NonNullable<ResultKind['share']>,
  event: string,
) => {
  const summary = `房间号${useGame().roomId}，Tolvane精彩对决，就差你了，点我加入>>`
  if (await shareRoom(kind, `来陪我一起${game}`, summary)) report(event)
}
