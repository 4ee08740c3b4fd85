/*
 * Answers a request for the one script it knows with fixed rule texts and an entry for each id in
 * `roleIds`. The role entries are built on each request from the story game's own role functions,
 * so a change to a role there shows up here without an edit. The rule texts and answers are
 * written by hand and have to be changed along with the game.
 */
import type { ScriptConfig, ScriptRole } from '../../src/records'
import { roleIds, roleName, roleSkill, RoleType, typeOf, wakesAt } from '../rooms/story/roles'
import { site } from '../site'
import { withoutSignIn, Refusal, type Routes } from '../world'

const baseScript = '4'

/** Ids of the role types in the script's data. Games use other ids for the same types. */
const typeIds: Readonly<Record<number, string>> = {
  [RoleType.townsfolk]: '4',
  [RoleType.outsider]: '5',
  [RoleType.minion]: '6',
  [RoleType.demon]: '7',
}

const scriptRole = (role: number): ScriptRole => ({
  roleId: role,
  roleTypeId: typeIds[typeOf(role)],
  name: roleName(role),
  skill: roleSkill(role),
  bgUrl: `${site.origin}/static/static1/gameb/setRole/${role}.png`,
  actionOrder1: wakesAt(role, 0),
  actionOrder2: wakesAt(role, 1),
})

/**
 * Pairs of question and answer. The reply needs them as two parallel lists, and deriving both from
 * these pairs keeps each answer at the index of its question.
 */
const questions: readonly (readonly [string, string])[] = [
  [
    '死亡的玩家还能做什么？',
    '死亡的玩家可以继续发言和讨论，并保留最后一次赞成票，但不能提名，技能也不再生效（守鸦人等特别说明的除外）。',
  ],
  [
    '死亡与处决有什么区别？',
    '处决是白天投票的结果，被处决的玩家会死亡。夜晚被恶魔杀死只是死亡，不算处决，所以不会触发圣徒和送葬者的技能。',
  ],
  [
    '醉酒和中毒会怎样？',
    '醉酒或中毒的玩家技能失效，得到的信息可能是错误的，而他自己并不知道。中毒持续到下一个夜晚开始，酒鬼则整局醉酒。',
  ],
  ['平票怎么办？', '票数最高的玩家被处决；最高票数相同时，当天没有人被处决。'],
  ['恶魔死亡后游戏一定结束吗？', '不一定。恶魔自杀或猩红女郎在场时，可能有爪牙成为新的恶魔。'],
]

const tableConfig = {
  tag: '经典剧本',
  winText: '善良方胜利条件：所有恶魔死亡。\n邪恶方胜利条件：只剩下两名玩家存活，或圣徒被处决。',
  campConfigText:
    '善良阵营由村民和外来者组成，邪恶阵营由爪牙和恶魔组成。\n7至9人局有1名爪牙，10至12人局有2名爪牙，每局都有1名恶魔；男爵在场时多2名外来者、少2名村民。',
  gameProcess:
    '1. 发牌：每名玩家得到一个身份，邪恶玩家互相认识。\n2. 夜晚：玩家按照行动顺序发动技能或得到信息。\n3. 白天：公布昨夜的死亡，玩家自由讨论，提名并投票，票数最高的玩家被处决。\n4. 昼夜交替，直到一方胜利。',
  qaData: {
    question: questions.map(([question]) => question),
    answer: questions.map(([, answer]) => answer),
  },
}

/** Rules and roles of the storyteller game, which an operator could change. */
export const script: Routes = {
  'g/getroleinfo': withoutSignIn(({ params }): Omit<ScriptConfig, 'error'> => {
    if (params.type !== baseScript) throw new Refusal(500, '暂无该剧本')
    return { tableConfig, tableRoleConfig: roleIds.map(scriptRole) }
  }),
}
