/*
 * Merges the route tables of the areas and of the rooms into the single `routes` object.
 */
import { roomRoutes } from '../rooms'
import type { Routes } from '../world'
import { chat } from './chat'
import { common } from './common'
import { familyCalls } from './families'
import { festivals } from './festivals'
import { giftCalls } from './gifts'
import { levels } from './levels'
import { lobby } from './lobby'
import { mall } from './mall'
import { ranks } from './ranks'
import { replays } from './replays'
import { offers } from './offers'
import { rewards } from './rewards'
import { script } from './script'
import { signin } from './signin'
import { taskCalls } from './tasks'
import { user } from './user'
import { wheel } from './wheel'

/**
 * A later spread silently replaces an earlier one with the same path, so a path belongs in one
 * area only. `index.test.ts` compares the keys with the app's requests in lower case, so write new
 * paths in lower case, too.
 */
export const routes: Routes = {
  ...chat,
  ...common,
  ...familyCalls,
  ...festivals,
  ...giftCalls,
  ...levels,
  ...lobby,
  ...mall,
  ...ranks,
  ...replays,
  ...offers,
  ...rewards,
  ...roomRoutes,
  ...script,
  ...signin,
  ...taskCalls,
  ...user,
  ...wheel,
}
