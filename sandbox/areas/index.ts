import type { Routes } from '../world'
import { signin } from './signin'
import { user } from './user'

export const routes: Routes = { ...signin, ...user }
