/*
 * Describes Lancelot games as a set of differences from `flagship`: whatever isn't overridden here
 * behaves as it does there. `session` and its `typePages` are spread again, because an override
 * replaces a nested object as a whole. `takeCamps` stores the round and the swaps from each status
 * it is given, and `currentRole` and `isSwapMission` later read them from the store.
 */
import { $API } from '@/api'
import { TeamVotePhase as Phase, TeamVoteRole as Role } from '@/records'
import { listedRoles, roleNames } from '../roles'
import { type LineUp, type Variant, flagship } from '../variant'
import { currentRole, isLancelot, isSwapMission, takeCamps } from './camps'
import { swordPick } from './sword'
import { lancelotStrategies, lancelotTexts } from './texts'

const good = [Role.goodLancelot, Role.merlin, Role.percival]

const lineUps: Readonly<Record<number, LineUp>> = {
  8: { good, evil: [Role.evilLancelot, Role.morgana, Role.boss], servants: 2 },
  9: { good, evil: [Role.evilLancelot, Role.boss, Role.morgana], servants: 3 },
  10: { good, evil: [Role.evilLancelot, Role.boss, Role.morgana, Role.oberon], servants: 3 },
}
/**
 * Other sizes get the line-up for eight, e.g. 7 players are shown 2 servants.
 */
const lineUp = (players: number) => lineUps[players] ?? lineUps[8]

/** Lancelot games: the two Lancelots change sides, and a sword can reverse a mission card. */
export const lancelot: Variant = {
  ...flagship,
  session: {
    ...flagship.session,
    typePages: { ...flagship.session.typePages, 0: '/pages/affair/game/game' },
    askStatus: (about) => $API.short.gameLansStatus(about),
    arrow: 'home',
    rejoinsVoice: false,
  },
  events: {
    wait: 'Tolvane-开局时间',
    newcomer: '新用户-开始-Tolvane(兰斯洛特)',
    background: 'Tolvane点击-更换背景',
  },
  applyExtras: takeCamps,

  phases: {
    [Phase.swordGive]: () => ({ tip: '队长分配宝剑中' }),
    [Phase.swordConfirm]: () => ({ tip: '队长分配宝剑中' }),
    [Phase.swordCut]: () => ({ tip: '宝剑使用中' }),
  },
  hasGoddessMusic: false,

  sizes: [8, 9, 10],
  lineUp,
  roleLines(players, roleSet) {
    const extras = listedRoles(roleSet[players])
    const evil = [Role.morgana, Role.evilLancelot, ...extras.filter((role) => role !== Role.minion)]
    return [
      `坏人：${roleNames(evil)}`,
      `好人：梅林，派西维尔，忠臣×${lineUp(players).servants}，好兰斯洛特`,
    ]
  },
  roleTexts: lancelotTexts,
  rolePairs: () => [
    [4, 1],
    [2, 3],
    [6, 8],
    [13, 12],
  ],
  strategies: lancelotStrategies,
  currentRole,
  // No swap is applied here: a player dealt the good Lancelot is held to the evil rule only if
  // `role` comes from `currentRole`. Vote 1 is the good card and 2 the bad one.
  refuseCard(role, vote) {
    if (role === Role.evilLancelot) return vote === 1 ? '坏兰无法投好票' : undefined
    if (role === Role.goodLancelot) return vote === 2 ? '好兰无法投坏票' : undefined
    return flagship.refuseCard(role, vote)
  },
  decidingRole: Role.morgana,
  isDecidingRoleSpecial: false,

  seatPicks: { [Phase.swordGive]: swordPick, [Phase.swordConfirm]: swordPick },
  guesses: [1, 3, 8, 9, 10, 4, 2, 6],

  title: '兰斯洛特',
  servantsOnBoard: (count) => `${count}*忠臣`,
  showsRulesForOtherSizes: true,
  hidesReady: false,
  exampleTeams: [3, 4, 4, 5, 5],
  isSwapMission,
  clicksWhenRecordsClose: true,
  missionLines({ failures, swordCut }) {
    // Seats count from 0, so the test is for undefined: a cut at seat 0 is real and reads 对1使用.
    const sword = swordCut === undefined ? '大宝剑未发动' : `大宝剑对${swordCut + 1}使用`
    // Zero failures still give a line; a negative count gives none.
    return failures >= 0 ? [`${sword}, ${failures}张坏票`] : []
  },
  // Both Lancelots are excluded, so a swap doesn't change the answer.
  topBarOffersAssassination: (role) => !isLancelot(role),
  freeDiamonds: 'everybody',

  cardTime: 5000,
  tablePause: 9000,
  inviteKind: 'gameG',
}
