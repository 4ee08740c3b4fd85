import { storage } from '@/kit'
import { type RoleStep, useGame } from '@/store'

/** Skill that the player has used this night: stored in case the player leaves and returns. */
interface NightAction {
  readonly step: RoleStep
  readonly targets: readonly number[]
}

const key = 'roleInfo'

export const storedAction = (): NightAction | undefined => {
  const { gameId, round } = useGame()
  const action: Partial<NightAction> | '' = storage.get(key)
  if (!action || !action.step || !Array.isArray(action.targets)) return undefined
  const { gId, round: night } = action.step
  return `${gId}` === `${gameId}` && night === round ? (action as NightAction) : undefined
}

export const forgetAction = () => storage.remove(key)

export const storeAction = (step: RoleStep, targets: readonly number[]) =>
  storage.set(key, { step, targets } satisfies NightAction)
