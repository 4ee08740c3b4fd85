import { oneOf, shuffled } from '../chance'
import { isEvilRole, Role, roleName, rolesOf, RoleType, seatName, typeOf } from './roles'
import type { Town } from './rules'

const typeNames: Readonly<Record<number, string>> = {
  [RoleType.townsfolk]: '村民',
  [RoleType.outsider]: '外来者',
  [RoleType.minion]: '爪牙',
}

const others = (town: Town, seat: number) => town.seats.filter((other) => other !== seat)

/** Returns a hint such as "2 or 5 is the poisoner", or that nobody has a role of this `type`. */
const oneOfTwo = (town: Town, seat: number, type: number) => {
  const { random } = town
  const tell = (one: number, role: number) => {
    const other = oneOf(
      others(town, seat).filter((known) => known !== one),
      random,
    )
    const [first, second] = [one, other].sort((a, b) => a - b).map(seatName)
    return `${first}和${second}中有一名${roleName(role)}`
  }
  if (!town.abilityWorks(seat)) {
    const one = oneOf(others(town, seat), random)
    const role = oneOf(
      rolesOf(type).filter((id) => id !== town.person(one).role && id !== town.person(seat).shown),
      random,
    )
    return tell(one, role)
  }
  const seen = shuffled(others(town, seat), random)
  const roles = new Map(seen.map((one) => [one, town.registersAs(one)]))
  const hit =
    seen.find((one) => typeOf(roles.get(one)!) === type) ??
    seen.find((one) => typeOf(town.person(one).role) === type)
  if (hit === undefined) return `场上没有${typeNames[type]}`
  const role = roles.get(hit)!
  return tell(hit, typeOf(role) === type ? role : town.person(hit).role)
}

/** Returns `count`, but a wrong number for players who are drunk or poisoned. */
const countFor = (town: Town, seat: number, count: number) =>
  town.abilityWorks(seat)
    ? count
    : oneOf(
        [0, 1, 2].filter((other) => other !== count),
        town.random,
      )

const looksEvil = (town: Town, seat: number) => isEvilRole(town.registersAs(seat))

const neighbours = (seats: readonly number[], seat: number) => {
  const at = seats.indexOf(seat)
  return [seats.at(at - 1)!, seats[(at + 1) % seats.length]]
}

const evilPairs = (town: Town) => {
  const areEvil = town.seats.map((seat) => looksEvil(town, seat))
  return areEvil.filter((isEvil, index) => isEvil && areEvil.at(index - 1)).length
}

const texts: Readonly<Record<number, (town: Town, seat: number) => string>> = {
  [Role.demon](town, seat) {
    const absent = rolesOf(RoleType.townsfolk).filter((role) => !town.board.includes(role))
    const minions = town.evil.filter((other) => other !== seat)
    const names = shuffled(absent, town.random).slice(0, 3).map(roleName)
    const mates = minions.map((mate) => `${seatName(mate)}（${roleName(town.person(mate).role)}）`)
    return `不在场的村民：${names.join('、')}；你的爪牙：${mates.join('、')}`
  },
  [Role.washerwoman]: (town, seat) => oneOfTwo(town, seat, RoleType.townsfolk),
  [Role.librarian]: (town, seat) => oneOfTwo(town, seat, RoleType.outsider),
  [Role.investigator]: (town, seat) => oneOfTwo(town, seat, RoleType.minion),
  [Role.cook]: (town, seat) => `有${countFor(town, seat, evilPairs(town))}对邪恶玩家相邻`,
  [Role.empath](town, seat) {
    const count = neighbours(town.living, seat).filter((other) => looksEvil(town, other)).length
    return `与你相邻的两名存活玩家中有${countFor(town, seat, count)}名邪恶玩家`
  },
  [Role.mourner](town, seat) {
    if (town.executed === undefined) return '今天没有人被处决'
    return `${seatName(town.executed)}的身份是${roleName(roleOf(town, seat, town.executed))}`
  },
}

/** Returns the role that a player's ability finds; drunk or poisoned players find a wrong one. */
const roleOf = (town: Town, seat: number, target: number) => {
  if (town.abilityWorks(seat)) return town.registersAs(target)
  const { role } = town.person(target)
  const wrong = [...town.board, ...rolesOf(RoleType.townsfolk)].filter((id) => id !== role)
  return oneOf(wrong, town.random)
}

/**
 * Returns the information that a player gets at night without choosing anybody; undefined if the
 * role gets none. The spy's list of roles isn't included: `magicBook` returns its entries.
 */
export const informationFor = (town: Town, seat: number) =>
  texts[town.person(seat).shown]?.(town, seat)

export const findsDemon = (town: Town, seat: number, targets: readonly number[]) => {
  // Drunk or poisoned players get random replies. If the replies were always wrong, players could
  // deduce the truth.
  if (!town.abilityWorks(seat)) return town.random() < 0.35
  return targets.some((target) => target === town.decoy || town.registersAs(target) === Role.demon)
}

export const divination = (hasDemon: boolean) => (hasDemon ? '有恶魔' : '没有恶魔')

export const readRole = (town: Town, seat: number, target: number) =>
  roleName(roleOf(town, seat, target))

/**
 * Returns the spy's note on a seat: its role, and states such as dead or poisoned. If the spy
 * (`reader`) is poisoned, each good player's note shows the next good player's role instead.
 */
export const magicBook = (town: Town, seat: number, reader?: number) => {
  const isWrong = reader !== undefined && reader === town.poisoned
  const good = town.seats.filter((other) => !town.isEvil(other))
  const at = good.indexOf(seat)
  const read = isWrong && at >= 0 ? good[(at + 1) % good.length] : seat
  const { role, shown } = town.person(read)
  const states = [
    role === Role.drunk && `以为是${roleName(shown)}`,
    town.person(seat).isDead && '死亡',
    seat === (isWrong ? good[0] : town.poisoned) && '中毒',
    read === town.protectedSeat && '守护',
    read === town.decoy && '占卜师的宿敌',
  ].filter(Boolean)
  return roleName(role) + (states.length ? `（${states.join('、')}）` : '')
}
