import { $API } from '@/api'
import { isAccepted, StoryRole } from '@/records'
import { type RoleStep, useGame } from '@/store'
import { storedAction } from './nightAction'
import { nightStep } from './nightSteps'
import { skills } from './skills'

const openSkillPanel = (step: RoleStep, picksPlayers: boolean) => {
  const game = useGame()
  const done = storedAction()
  game.setBtnSkillShow(!done)
  game.setRoleInfo(done?.step ?? step)
  game.setSelectCharacter(done?.targets ?? [])
  game.setSkillSelection(picksPlayers && !done)
  game.setCharacterSkillShow(true)
}

export const closeSkillPanel = () => {
  const game = useGame()
  game.setCharacterSkillShow(false)
  game.setSkillSelection(false)
  game.setSelectCharacter([])
}

/**
 * Call when a phase begins: closes the last phase's skill panel, and opens a new one if the
 * player's role needs it.
 */
export const beginStep = (phase: number) => {
  const game = useGame()
  const { userGame } = game.gameSelf ?? {}
  closeSkillPanel()
  game.setRoleInfo(null)
  game.setBtnSkillShow(!storedAction())
  const { gameId: gId, round, bolSpectator } = game
  const roleId = bolSpectator ? 0 : (userGame?.showRole ?? 0)
  const isDead = userGame?.isDie === 1
  const step = nightStep(phase, {
    role: roleId,
    isDead,
    diedTonight: isDead && userGame?.userDieRound === round,
  })
  if (step?.tip) game.setTipB(step.tip)
  if (step?.prompt === undefined) return
  const { prompt: rolelaunch, resultRequest, picksPlayers = false } = step
  openSkillPanel({ gId, round, phase, roleId, rolelaunch, resultRequest }, picksPlayers)
}

/** Opens the panel in which the killer shoots a player. No other skill is used by day. */
export const openShootingPanel = () => {
  const { gameId: gId, round, phase } = useGame()
  const { prompt: rolelaunch } = skills[StoryRole.killer]
  openSkillPanel({ gId, round, phase, roleId: StoryRole.killer, rolelaunch }, true)
}

const stepsAwaitingResult = new WeakSet<RoleStep>()

/** Requests the information that the player's role gets. Call after each status, to retry. */
export const fetchRoleResult = async () => {
  const game = useGame()
  const { roleInfo: step } = game
  if (!step?.resultRequest || stepsAwaitingResult.has(step)) return
  stepsAwaitingResult.add(step)
  const reply = await $API.gameC
    .askRole({ gId: step.gId, actionType: step.resultRequest })
    .catch(() => undefined)
  stepsAwaitingResult.delete(step)
  // Another phase or game may have begun while the request was pending.
  if (game.roleInfo !== step || !isAccepted(reply)) return
  const { result = '' } = reply
  if (typeof result !== 'string') game.setMagicTome(result)
  game.setRoleInfo({
    ...step,
    resultRequest: undefined,
    rolelaunch: typeof result === 'string' ? result : '',
  })
}
