import { archive } from '../rooms'
import type { Call, Routes } from '../world'
import { seenBy } from './user'

const replay = ({ params, player }: Call): object =>
  archive.replay(Number(params.gId), player, seenBy)

/** Finished games, for those who look back on them. */
export const replays: Routes = {
  'u/tolvanerecord': ({ player }) => ({
    user: player.record,
    gameLogList: { gameLog: archive.logOf(player) },
  }),
  'u/tolvaneresinfo': replay,
  'u/gameresinfo': replay,
}
