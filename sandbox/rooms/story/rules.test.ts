/*
 * Checks the rules of the story game without a room or server: how boards are made up, attacks,
 * executions, votes, and what abilities reveal. Most tests build a `Town` with fixed roles through
 * the `town` helper, call its methods directly, and compare deaths, the winner or the exact
 * Chinese text. Seats are the positions in the list of roles, so seat 0 is the first role and
 * appears as "1号" in texts.
 */
import { describe, expect, it } from 'vitest'
import { chanceFrom } from '../testLobby'
import { isBoard, quotas, randomBoard } from './cast'
import { findsDemon, informationFor, magicBook, readRole } from './information'
import { Role } from './roles'
import { Town, Winner } from './rules'

// Each row adds up to the number of players, and the baron turns two townsfolk into outsiders: for
// 7 players, 5/0/1/1 becomes 3/2/1/1.
it.each([
  [4, '2/0/1/1', '0/2/1/1'],
  [6, '4/0/1/1', '2/2/1/1'],
  [7, '5/0/1/1', '3/2/1/1'],
  [9, '5/2/1/1', '3/4/1/1'],
  [10, '7/0/2/1', '5/2/2/1'],
  [12, '7/2/2/1', '5/4/2/1'],
])('%i players need %s roles of each type, with the baron %s', (players, plain, withBaron) => {
  // The expected strings depend on the order of the properties in the object that `quotas`
  // returns.
  const numbers = (hasBaron: boolean) => Object.values(quotas(players, hasBaron)).join('/')
  expect([numbers(false), numbers(true)]).toEqual([plain, withBaron])
  for (let seed = 1; seed < 30; seed++)
    expect(isBoard(randomBoard(players, chanceFrom(seed)), players)).toBe(true)
})

/** Roles by seat. For the drunk, a pair: the real role, and the one that the player is told. */
type Roles = readonly (number | readonly [number, number])[]

/**
 * Skips `Town.deal`, so no decoy is set and `findsDemon` can only hit the real demon unless a test
 * sets one.
 */
const town = (...roles: Roles) => {
  const people = new Town(
    roles.map((_, seat) => seat),
    // With random numbers from 0.5 on, abilities see the real roles of hermit and spy.
    () => 0.99,
  )
  // The board lists real roles only: the role that a drunk was told isn't on it.
  people.board = roles.flatMap((role) => (typeof role === 'number' ? role : role[0]))
  roles.forEach((role, seat) => {
    const [real, shown] = typeof role === 'number' ? [role, role] : role
    Object.assign(people.person(seat), { role: real, shown })
  })
  // An odd round is a night, and 3 is the second one, when the demon may already kill.
  people.round = 3
  return people
}
const { demon, poisoner, heiress, drunk, butler, saint, monk, maiden, killer, soldier, mayor } =
  Role
const { diviner, mourner, cook, empath, investigator, librarian, crowKeeper } = Role

describe('at night the demon', () => {
  it.each<[string, Roles, (people: Town) => void, readonly number[]]>([
    ['kills', [demon, cook, empath, mayor], () => {}, [1]],
    ['fails on a soldier', [demon, soldier, empath, mayor], () => {}, []],
    ['kills a poisoned soldier', [demon, soldier, poisoner, mayor], (p) => p.poison(2, 1), [1]],
    ['fails on a protected player', [demon, cook, monk, mayor], (p) => p.protect(2, 1), []],
    [
      'kills a player protected by a drunk',
      [demon, cook, [drunk, monk], mayor],
      (p) => p.protect(2, 1),
      [1],
    ],
    [
      'kills a player protected by a poisoned monk',
      [demon, cook, monk, poisoner],
      (p) => {
        // The order matters: `protect` checks the monk's ability at the moment of the call. If the
        // poison came second, the protection would already stand and the attack would fail.
        p.poison(3, 2)
        p.protect(2, 1)
      },
      [1],
    ],
    ['fails when poisoned', [demon, cook, poisoner, mayor], (p) => p.poison(2, 0), []],
  ])('%s', (_, roles, before, dead) => {
    const people = town(...roles)
    before(people)
    people.attack(0, 1)
    expect(people.seats.filter((seat) => people.person(seat).isDead)).toEqual(dead)
  })

  it('makes a minion the new demon by killing itself', () => {
    // The heiress on seat 4 is preferred to the poisoner on seat 3, although the poisoner comes
    // first. After a suicide, the number of living players plays no part.
    const people = town(demon, cook, empath, poisoner, heiress)
    people.attack(0, 0)
    expect([people.demon, people.winner()]).toEqual([4, undefined])
  })
})

describe('by day', () => {
  // The limit of five for the heiress counts the dying demon: with five alive she inherits, with
  // four the good players win.
  it.each<[string, Roles, (people: Town) => void, number | undefined]>([
    [
      'good players win when the demon is executed',
      [demon, cook, empath, mayor],
      (p) => p.execute(0),
      Winner.good,
    ],
    [
      'evil players win when a saint is executed',
      [demon, saint, empath, mayor],
      (p) => p.execute(1),
      Winner.evil,
    ],
    [
      'evil players win when two players are left',
      [demon, cook, empath],
      (p) => p.execute(1),
      Winner.evil,
    ],
    [
      'good players win with a mayor among the last three',
      [demon, mayor, empath],
      () => {},
      Winner.good,
    ],
    [
      'a mayor does not win after an execution',
      [demon, mayor, cook, empath],
      (p) => p.execute(3),
      undefined,
    ],
    [
      'the heiress becomes the demon if five players were alive',
      [demon, heiress, cook, empath, mayor],
      (p) => p.execute(0),
      undefined,
    ],
    [
      'the heiress does not become the demon if four players were alive',
      [demon, heiress, cook, empath],
      (p) => p.execute(0),
      Winner.good,
    ],
    ['a killer hits the demon', [demon, killer, cook, mayor], (p) => p.shoot(1, 0), Winner.good],
    [
      'a drunk killer misses the demon',
      [demon, [drunk, killer], cook, mayor],
      (p) => p.shoot(1, 0),
      undefined,
    ],
    [
      'a killer shoots once',
      [demon, killer, cook, mayor],
      (p) => {
        // The miss uses up the only shot, so the second one does nothing even though it is aimed
        // at the demon.
        p.shoot(1, 2)
        p.shoot(1, 0)
      },
      undefined,
    ],
  ])('%s', (_, roles, act, winner) => {
    const people = town(...roles)
    act(people)
    // Passing true marks the end of the day, without which the mayor's victory could never occur.
    expect(people.winner(true)).toBe(winner)
  })

  it('only the first townsfolk who nominates the maiden is executed', () => {
    const people = town(demon, maiden, cook, empath)
    expect([people.nominate(2, 1), people.nominate(3, 1)]).toEqual([true, false])
    expect(people.living).toEqual([0, 1, 3])
    // Needs a new town because the first nomination used up the maiden's ability. The demon isn't
    // a townsfolk, so nobody is executed.
    expect(town(demon, maiden, cook).nominate(0, 1)).toBe(false)
  })

  it("a butler's vote counts only if the master votes, too", () => {
    const people = town(demon, butler, cook, empath)
    people.masters.set(1, 2)
    // Seat 1 follows seat 2, so its vote is dropped from [1, 3] but stays in [1, 2].
    expect([people.validVotes([1, 3]), people.validVotes([1, 2])]).toEqual([[3], [1, 2]])
  })
})

it('players get true information, but not if they are drunk or poisoned', () => {
  const people = town(demon, empath, poisoner, cook, mourner, diviner, librarian, investigator)
  // Set directly instead of through `execute`, so the cook on seat 3 stays alive and the mourner
  // still has somebody to read.
  people.executed = 3
  expect([1, 3, 4, 6].map((seat) => informationFor(people, seat))).toEqual([
    '与你相邻的两名存活玩家中有2名邪恶玩家',
    '有0对邪恶玩家相邻',
    '4号的身份是厨师',
    '场上没有外来者',
  ])
  // The investigator also names a second, random player, so the pattern leaves that seat open.
  expect(informationFor(people, 7)).toMatch(/3号.*中有一名投毒者/)
  expect([findsDemon(people, 5, [0, 1]), findsDemon(people, 5, [1, 2])]).toEqual([true, false])
  // These three roles can't hit the truth by chance: the wrong count or role is drawn from a list
  // without the real one. The empath's 2, for example, becomes 0 or 1. Each pass moves the poison
  // on, so the next player's truth is read while that player is still sober.
  for (const seat of [1, 3, 4]) {
    const truth = informationFor(people, seat)
    people.poisoned = seat
    expect(informationFor(people, seat)).not.toBe(truth)
  }
  const sober = town(demon, crowKeeper, cook)
  expect([readRole(sober, 1, 0), readRole(town(demon, [drunk, crowKeeper]), 1, 0)]).toEqual([
    '小恶魔',
    expect.not.stringContaining('小恶魔'),
  ])
})

it('a poisoned spy reads wrong notes', () => {
  const people = town(demon, Role.spy, cook, empath)
  const book = () => people.seats.map((seat) => magicBook(people, seat, 1))
  people.poisoned = 2
  expect(book()).toEqual(['小恶魔', '间谍', '厨师（中毒）', '共情者'])
  // With the spy poisoned, the good seats 2 and 3 swap roles, the last one wrapping round to the
  // first. The poison mark moves to seat 2, so the notes don't show the spy as poisoned. Evil
  // seats keep their true roles.
  people.poisoned = 1
  expect(book()).toEqual(['小恶魔', '间谍', '共情者（中毒）', '厨师'])
})
