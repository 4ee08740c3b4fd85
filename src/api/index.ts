import { activity } from './activity'
import { chat } from './chat'
import { game } from './game'
import { gameC } from './gameC'
import { gameD } from './gameD'
import { gameE } from './gameE'
import { gameF } from './gameF'
import { gameH } from './gameH'
import { gameTest } from './gameTest'
import { goods } from './goods'
import { jiazu } from './jiazu'
import { leisure } from './leisure'
import { myCommon } from './myCommon'
import { short } from './short'
import { statistics } from './statistics'
import { user } from './user'

export { report } from './statistics'
export type { LobbyAction, RoomAction } from './game'

/** Calls to the servers, by subject. Some pages send requests by path: see `requestOrToast.ts`. */
export const $API = {
  activity,
  chat,
  game,
  gameC,
  gameD,
  gameE,
  gameF,
  gameH,
  gameTest,
  goods,
  jiazu,
  leisure,
  myCommon,
  short,
  statistics,
  user,
}
