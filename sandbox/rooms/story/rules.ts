import { oneOf, type Random, shuffled } from '../chance'
import { deal } from './cast'
import { isEvilRole, Role, roleIds, rolesOf, RoleType, typeOf } from './roles'

export interface Person {
  role: number
  /** Role that the player was told. */
  shown: number
  isDead: boolean
  deathRound: number
  /** Whether the player can vote. Dead players lose this right when they vote yes. */
  canVote: boolean
}

export const Winner = { evil: 1, good: 2, nobody: 3 } as const

/** The players of a storyteller game with their roles, and the effects of abilities on them. */
export class Town {
  readonly people: ReadonlyMap<number, Person>
  board: readonly number[] = []
  /** Number of the current night or day: odd = night, even = day, 0 = before the first night. */
  round = 0
  poisoned?: number
  protectedSeat?: number
  readonly masters = new Map<number, number>()
  /** Good player whom the diviner's ability wrongly reports as the demon. */
  decoy?: number
  /** Player who was executed today. The value stays until the next dawn. */
  executed?: number
  /** Player who has become the demon, but hasn't been told yet. */
  newDemon?: number
  private isSaintExecuted = false
  /** Seats that have used an ability that works only once. */
  private readonly spent = new Set<number>()

  constructor(
    readonly seats: readonly number[],
    readonly random: Random,
  ) {
    this.people = new Map(
      seats.map((seat) => [
        seat,
        { role: 0, shown: 0, isDead: false, deathRound: 0, canVote: true } satisfies Person,
      ]),
    )
  }

  get living() {
    return this.seats.filter((seat) => !this.person(seat).isDead)
  }

  /** Players who died in the previous round. By day, these are the victims of the last night. */
  get dead() {
    return this.seats.filter((seat) => {
      const { isDead, deathRound } = this.person(seat)
      return isDead && deathRound === this.round - 1
    })
  }

  get evil() {
    return this.seats.filter((seat) => this.isEvil(seat))
  }

  get demon() {
    return this.living.find((seat) => this.person(seat).role === Role.demon)
  }

  person(seat: number): Person {
    return this.people.get(seat)!
  }

  isEvil(seat: number) {
    return isEvilRole(this.people.get(seat)?.role ?? 0)
  }

  deal(board: readonly number[], drunkShown?: number) {
    this.board = board
    for (const [seat, part] of deal(this.seats, board, this.random, drunkShown))
      Object.assign(this.person(seat), part)
    this.decoy = oneOf(
      this.seats.filter((seat) => !this.isEvil(seat)),
      this.random,
    )
  }

  /** Whether the player's ability works: the player is neither drunk nor poisoned. */
  abilityWorks(seat: number) {
    const { role, shown } = this.person(seat)
    return role === shown && seat !== this.poisoned
  }

  /** Call when a night begins: poison and protection end. */
  nightfall() {
    this.poisoned = this.protectedSeat = undefined
  }

  dawn() {
    this.executed = undefined
  }

  poison(by: number, seat: number) {
    if (this.can(by, Role.poisoner)) this.poisoned = seat
  }

  protect(by: number, seat: number) {
    if (this.can(by, Role.monk)) this.protectedSeat = seat
  }

  /** Lets the demon attack a player. If the demon kills itself, a minion becomes the demon. */
  attack(by: number, seat: number) {
    if (!this.can(by, Role.demon) || this.person(seat).isDead) return
    if (seat !== by && (seat === this.protectedSeat || this.can(seat, Role.soldier))) return
    this.die(seat, seat === by)
  }

  /** Lets the killer shoot a player. Returns whether the shot hit the demon, who then dies. */
  shoot(by: number, seat: number) {
    const isHit =
      this.can(by, Role.killer) && !this.spent.has(by) && this.person(seat).role === Role.demon
    this.spent.add(by)
    if (isHit) this.die(seat)
    return isHit
  }

  canShoot(seat: number) {
    const { shown, isDead } = this.person(seat)
    return shown === Role.killer && !isDead && !this.spent.has(seat)
  }

  /**
   * Call when the player `by` nominates the player on `seat`. If this is the first nomination of
   * the maiden, and `by` is a townsfolk, normally executes `by` and returns true.
   */
  nominate(by: number, seat: number) {
    if (this.person(seat).role !== Role.maiden || this.spent.has(seat)) return false
    this.spent.add(seat)
    if (!this.can(seat, Role.maiden) || typeOf(this.registersAs(by)) !== RoleType.townsfolk)
      return false
    this.execute(by)
    return true
  }

  execute(seat: number) {
    this.executed = seat
    this.isSaintExecuted ||= this.can(seat, Role.saint)
    this.die(seat)
  }

  /** Returns the valid votes. A butler's vote normally counts only if the master votes, too. */
  validVotes(voters: readonly number[]) {
    return voters.filter((seat) => {
      const master = this.masters.get(seat)
      return !this.can(seat, Role.butler) || master === undefined || voters.includes(master)
    })
  }

  winner(isEndOfDay = false) {
    if (this.isSaintExecuted) return Winner.evil
    if (this.demon === undefined) return Winner.good
    const hasGood = this.living.some((seat) => !this.isEvil(seat))
    if (this.living.length <= 2 || !hasGood) return Winner.evil
    const hasMayor = this.living.some((seat) => this.can(seat, Role.mayor))
    const isQuiet = isEndOfDay && this.executed === undefined
    return isQuiet && hasMayor && this.living.length === 3 ? Winner.good : undefined
  }

  /** Returns the role that abilities detect: for hermit and spy, sometimes of the other camp. */
  registersAs(seat: number): number {
    const { role } = this.person(seat)
    const passes = seat !== this.poisoned && this.random() < 0.5
    if (role === Role.hermit && passes) {
      return oneOf([...rolesOf(RoleType.minion), Role.demon], this.random)
    }
    if (role === Role.spy && passes) {
      const good = roleIds.filter((id) => !isEvilRole(id) && id !== Role.drunk)
      return oneOf(
        good.filter((id) => !this.board.includes(id)),
        this.random,
      )
    }
    return role
  }

  private can(seat: number, role: number) {
    const person = this.person(seat)
    return person.role === role && !person.isDead && this.abilityWorks(seat)
  }

  private die(seat: number, isSuicide = false) {
    const person = this.person(seat)
    const count = this.living.length
    person.isDead = true
    person.deathRound = this.round
    if (person.role === Role.demon) this.inherit(isSuicide, count)
  }

  private inherit(isSuicide: boolean, count: number) {
    const minions = this.living.filter((seat) => this.isEvil(seat))
    const heiress = minions.find((seat) => this.can(seat, Role.heiress))
    const newDemon =
      isSuicide || count >= 5
        ? (heiress ?? (isSuicide && shuffled(minions, this.random)[0]))
        : false
    if (newDemon === false || newDemon === undefined) return
    Object.assign(this.person(newDemon), { role: Role.demon, shown: Role.demon })
    this.newDemon = newDemon
  }
}
