/*
 * Tests the rules that work without a running game: line-ups, dealing, what players learn, votes,
 * missions, the goddess, the assassination and the best players. The functions get small hand-made
 * maps of seats to roles, so each expected value can be worked out from the table beside it. Seats
 * in these maps count from 0, while the texts shown to players count from 1.
 */
import { describe, expect, it } from 'vitest'
import { TeamVoteRole as Role } from '../../../src/records'
import { chanceFrom } from '../testLobby'
import { checkable, firstGoddess } from './goddess'
import { resolveAssassination } from './assassination'
import { deal, defaultRoleSet, isEvil, lineUp, readRoleConfig } from './lineUp'
import { isApproved, isFailed } from './missions'
import { mvps } from './outcome'
import { dealText, seenAtDeal } from './sight'

const { merlin, boss, percival, morgana, assassin, oberon, minion, servant } = Role

describe('roles in the game', () => {
  // Each row has the players, the number of evil roles including Morgana and the assassin, and the
  // extra roles.
  it.each([
    [5, 2, []],
    [6, 2, []],
    [7, 3, [oberon]],
    [8, 3, [minion]],
    [9, 3, [boss]],
    [10, 4, [boss, oberon]],
  ])('%i players include %i evil ones', (players, evil, extras) => {
    const roles = lineUp(players, defaultRoleSet)
    expect(roles).toHaveLength(players)
    expect(roles.filter(isEvil)).toHaveLength(evil)
    expect(roles).toEqual(expect.arrayContaining([merlin, percival, assassin, morgana, ...extras]))
  })

  it('a bought role goes to its buyer, and each role is dealt once', () => {
    const roles = lineUp(7, defaultRoleSet)
    // The seats have gaps on purpose: roles must go to the given seat numbers, not to positions in
    // the list.
    const dealt = deal(roles, [0, 1, 2, 4, 5, 8, 9], new Map([[4, merlin]]), chanceFrom(3))
    expect(dealt.get(4)).toBe(merlin)
    // Sorting both lists compares which roles were dealt, whatever their order.
    expect([...dealt.values()].sort()).toEqual([...roles].sort())
  })

  // The second row changes only games of ten, so seven players keep their default. The refused
  // rows have too many players, a role that isn't an extra one, a role twice, two extras where
  // nine players have one, no `roleData`, and text that isn't JSON.
  it.each([
    ['{"max":7,"roleData":{"7":"2"}}', '2'],
    ['{"max":10,"roleData":{"10":"6,7"}}', '6'],
    ['{"max":11,"roleData":{}}', undefined],
    ['{"max":7,"roleData":{"7":"1"}}', undefined],
    ['{"max":10,"roleData":{"10":"2,2"}}', undefined],
    ['{"max":9,"roleData":{"9":"2,6"}}', undefined],
    ['{"max":9}', undefined],
    ['nonsense', undefined],
  ])('%s gives 7 players the extra roles %s (undefined = refused)', (text, roleOf7) => {
    const config = readRoleConfig(text)
    expect(config?.roleData['7']).toBe(roleOf7)
    // An accepted configuration covers all sizes from 5 to 10, not just those in the text.
    if (config) expect(Object.keys(config.roleData)).toHaveLength(6)
  })
})

describe('when roles are dealt', () => {
  const all = [merlin, boss, percival, morgana, assassin, oberon, minion, servant]
  // Keys are the roles of others, values what is shown for them. Evil players see each other's
  // exact role, but Oberon is missing here and sees nobody himself.
  const friends = { 2: boss, 4: morgana, 5: assassin, 7: minion }
  // Merlin gets the same value for each evil role he sees, and the boss is missing from his row.
  // Percival gets one value for both Merlin and Morgana, so he can't tell them apart.
  it.each([
    ['Merlin', merlin, { 4: 10, 5: 10, 6: 10, 7: 10 }],
    ['Percival', percival, { 1: 11, 4: 11 }],
    ['the boss', boss, friends],
    ['Morgana', morgana, friends],
    ['the assassin', assassin, friends],
    ['a minion', minion, friends],
    ['Oberon', oberon, {}],
    ['a servant', servant, {}],
    ['a spectator', 0, {}],
  ])('%s recognises the right roles', (_name, own, expected) => {
    // A result of 0 means that nothing is recognised, so those roles are dropped before comparing.
    const seen = all.map((role) => [role, seenAtDeal(own, role)]).filter(([, shown]) => shown)
    expect(Object.fromEntries(seen)).toEqual(expected)
  })

  it('a text lists the other players whose roles the player knows', () => {
    const roles = new Map([
      [0, assassin],
      [3, morgana],
      [4, merlin],
    ])
    // The last argument is the player's own seat. Seat 3 appears as number 4, and Merlin isn't
    // mentioned to the assassin.
    expect(dealText(assassin, roles, 0)).toBe('4号（莫甘娜）')
    expect(dealText(merlin, roles, 4)).toBe('1号（坏人）、4号（坏人）')
  })
})

// Half of the votes isn't enough: 3 of 6 fails, while 3 of 5 is more than 2.5.
it.each([
  [5, 3, true],
  [6, 3, false],
  [6, 4, true],
])('with %i players %i votes approve a team: %s', (players, votes, expected) => {
  expect(isApproved(votes, players)).toBe(expected)
})

// The first three rows mark the limits of the exception: mission four needs two fail cards with
// seven players, but only one with six.
it.each([
  [7, 4, 1, false],
  [7, 4, 2, true],
  [6, 4, 1, true],
  [10, 5, 1, true],
  [10, 1, 0, false],
])('%i players, mission %i, %i fail cards: failed %s', (players, mission, cards, expected) => {
  expect(isFailed(players, mission, cards)).toBe(expected)
})

it('the seat before the captain gets the goddess, only in games with the boss', () => {
  const seats = new Map([
    [0, boss],
    [2, merlin],
    [5, servant],
  ])
  // The seats form a circle, so the one before seat 0 is the last, seat 5.
  expect(firstGoddess(seats, 0)).toEqual([5])
  expect(firstGoddess(new Map([[0, merlin]]), 0)).toEqual([])
  expect(checkable([0, 2, 5], [5, 0])).toEqual([2])
})

describe('assassination', () => {
  const roles = new Map([
    [0, assassin],
    [1, morgana],
    [2, merlin],
    [3, servant],
  ])
  // Targets are listed by the seat that chose them. In the second row Morgana is right, but only
  // the assassin's choice decides; in the third he made none, which gives -1.
  it.each([
    ['the assassin hits Merlin', { 0: 2, 1: 3 }, 2, true],
    ['only Morgana finds Merlin', { 0: 3, 1: 2 }, 3, false],
    ['the assassin chooses nobody', { 1: 2 }, -1, false],
  ])('%s', (_name, targets, killed, isMerlin) => {
    // `Object.entries` turns the seats into strings, and the map needs numbers.
    const attempts = Object.entries(targets).map(
      ([seat, target]) => [Number(seat), { target, isLocked: false }] as const,
    )
    expect(resolveAssassination(new Map(attempts), roles, assassin)).toMatchObject({
      killed,
      isMerlin,
    })
  })

  it('a paid assassination attempt counts only when it is confirmed', () => {
    // The attempt comes from seat 1, Morgana, whose role doesn't decide the assassination.
    const marks = (isLocked: boolean) =>
      resolveAssassination(new Map([[1, { target: 2, isLocked }]]), roles, assassin).marks.length
    expect([marks(false), marks(true)]).toEqual([0, 1])
  })
})

// The last value is the expected evil seat. Seat 3 has one point for its fail card; seat 2 has
// none, but gets ten for finding Merlin in the second row.
it.each([
  ['played the fail cards', () => false, 3],
  ['found Merlin', (seat: number) => seat === 2, 2],
])(
  'the best players are the one who opposed bad teams and the one who %s',
  (_, hasFoundMerlin, evil) => {
    const roles = new Map([
      [0, merlin],
      [1, servant],
      [2, assassin],
      [3, morgana],
    ])
    const proposal = { captain: 0, agreed: [], isApproved: true }
    // Only the second team has an evil member. Seat 1 opposed it and scores 1, while seat 0
    // opposed the other team and scores 0. The vote of seat 2 doesn't count, as that seat is evil.
    const missions = [
      {
        teamSize: 2,
        failedBy: [3],
        proposals: [
          { ...proposal, team: [0, 1], opposed: [0] },
          { ...proposal, team: [1, 3], opposed: [1, 2] },
        ],
      },
    ]
    const isBad = (seat: number) => isEvil(roles.get(seat)!)
    expect(mvps(missions, [...roles.keys()], isBad, hasFoundMerlin)).toEqual({ good: 1, evil })
  },
)
