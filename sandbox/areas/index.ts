import { roomRoutes } from '../rooms'
import type { Routes } from '../world'
import { chat } from './chat'
import { common } from './common'
import { giftCalls } from './gifts'
import { lobby } from './lobby'
import { rewards } from './rewards'
import { script } from './script'
import { signin } from './signin'
import { user } from './user'
import { wheel } from './wheel'

export const routes: Routes = {
  ...chat,
  ...common,
  ...giftCalls,
  ...lobby,
  ...rewards,
  ...roomRoutes,
  ...script,
  ...signin,
  ...user,
  ...wheel,
}
