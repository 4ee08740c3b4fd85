/*
 * Runs `nightStep` on a table of phases, roles and player states. Each row lists only how the
 * player differs from a living one, and only the parts of the step that matter.
 */
import { expect, it } from 'vitest'
import { nightStep } from './nightSteps'

const picksPlayers = true
/**
 * Without `diedTonight`, the player died before this night.
 */
const dead = { isDead: true }
const killed = { isDead: true, diedTonight: true }

it.each([
  [5000, 3, {}, { tip: '正常夜晚', picksPlayers }],
  [5000, 15, {}, { tip: '正常夜晚', panel: false }],
  [6000, 3, {}, { tip: '等待天亮', panel: false }],
  [6000, 17, {}, { tip: '等待天亮', prompt: '首夜无法发动技能' }],
  [6000, 13, {}, { tip: '厨师获取信息', resultRequest: 'ostravelcookskill' }],
  [6000, 15, {}, { tip: '占卜师发动技能', picksPlayers }],
  [6100, 5, {}, { resultRequest: 'ostravelmagicbook' }],
  [6100, 1, {}, { tip: '等待天亮', panel: false }],
  [14000, 1, {}, { tip: '行动中', picksPlayers }],
  [14000, 17, dead, { tip: '行动中', prompt: '玩家死亡无法发动技能' }],
  [14000, 16, {}, { tip: '等待行动', panel: false }],
  [14200, 1, {}, { tip: '等待天亮', panel: false }],
  [14200, 16, {}, { resultRequest: 'ostravelmournerskill' }],
  [14200, 14, dead, { prompt: '玩家死亡无法发动技能' }],
  [14200, 18, killed, { prompt: '今夜你已死亡，选择一名玩家查验身份', picksPlayers }],
  [14200, 18, dead, { prompt: '今夜无法发动技能' }],
  [14200, 22, {}, { prompt: '夜晚无法发动技能' }],
  [14200, 0, {}, { tip: '等待天亮', panel: false }],
])('in phase %i, role %i in state %o gets the step %o', (phase, role, state, expected) => {
  const step = nightStep(phase, { role, isDead: false, diedTonight: false, ...state })
  // `panel` is no field of a step, so it's taken out before the comparison.
  const { panel = true, ...told } = expected as { panel?: boolean }
  expect(step).toMatchObject(told)
  // `toMatchObject` ignores extra fields, so an unexpected panel or choice of players is caught
  // here. An empty prompt still counts as an open panel.
  expect([step?.prompt !== undefined, !!step?.picksPlayers]).toEqual([
    panel,
    'picksPlayers' in expected,
  ])
})
