/*
 * Both replay routes make the same archive lookup and differ in the key they need in its result,
 * `taskResult` or `gameStreamList`. A result without that key ends in `noReplay()`, not in an
 * empty reply.
 */
import { seenBy } from '../people'
import { archive } from '../rooms'
import { noReplay } from '../rooms/archive'
import type { Call, Routes } from '../world'

const replay = ({ params, player }: Call) => archive.replay(Number(params.gId), player, seenBy)

/** Lists and replays of finished games. */
export const replays: Routes = {
  'u/tolvanerecord': ({ player }) => ({
    user: player.record,
    gameLogList: { gameLog: archive.logOf(player) },
  }),
  'u/tolvaneresinfo'(call) {
    const told = replay(call)
    if ('taskResult' in told) return told
    throw noReplay()
  },
  'u/gameresinfo'(call) {
    const told = replay(call)
    if ('gameStreamList' in told) return told
    throw noReplay()
  },
}
