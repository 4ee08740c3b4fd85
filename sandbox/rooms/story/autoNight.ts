import { hostSeat, type RoomActionReply } from '../../../src/records'
import { Refusal } from '../../world'
import type { AutoGame } from './autoGame'
import { picksTonight } from './choices'
import { divination, findsDemon, informationFor, magicBook, readRole } from './information'
import { actionOf, nightActions } from './nightActions'
import { Role, seatName } from './roles'
import { camp } from './talks'

/** Night actions in a game without a storyteller, and the information that players get by them. */
export class AutoNight {
  private readonly done = new Map<
    string,
    { readonly targets: string; readonly result: RoomActionReply['result'] }
  >()
  private readonly choices = new Map<number, readonly number[]>()

  constructor(
    private readonly game: AutoGame,
    /** Called when a player gets information or has chosen players, so that robots can use it. */
    private readonly learn: (seat: number, text: string, targets?: readonly number[]) => void,
  ) {}

  /** Carries out a night action, or repeats its result: the first reply may have been lost. */
  act(seat: number, name: string, targets: readonly number[]) {
    const { town, phase } = this.game
    const action = nightActions[name]
    const { shown, isDead } = town.person(seat)
    const isAwake = !isDead || picksTonight(town, seat) > 0
    if (shown !== action.role || !action.phases.includes(phase) || !isAwake) {
      throw new Refusal(500, '现在无法发动技能')
    }
    const key = this.keyOf(seat, name)
    const earlier = this.done.get(key)
    if (earlier && earlier.targets !== `${targets}`) throw new Refusal(500, '你今夜已经行动过了')
    if (earlier) return earlier.result
    const count = action.isChoice ? picksTonight(town, seat) : 0
    this.checkTargets(seat, shown, targets, count)
    const result = count ? this.choose(seat, shown, targets) : this.inform(seat, shown)
    this.done.set(key, { targets: `${targets}`, result })
    this.game.waitForReading()
    return result
  }

  /** Whether the player still has to act in this phase. */
  isAwaited(seat: number) {
    const { town, phase } = this.game
    const { shown, isDead } = town.person(seat)
    const name = actionOf(shown, phase)
    if (!name || this.done.has(this.keyOf(seat, name))) return false
    return nightActions[name].isChoice ? picksTonight(town, seat) > 0 : !isDead
  }

  /** Call when a phase ends: carries out the choices of poisoner, monk and demon, in this order. */
  carryOut() {
    const { town } = this.game
    const each = (role: number, act: (seat: number, target: number) => void) => {
      for (const [seat, [target]] of this.choices)
        if (town.person(seat).shown === role) act(seat, target)
    }
    each(Role.poisoner, (seat, target) => town.poison(seat, target))
    each(Role.monk, (seat, target) => town.protect(seat, target))
    each(Role.demon, (seat, target) => town.attack(seat, target))
    this.choices.clear()
  }

  private keyOf(seat: number, name: string) {
    return `${this.game.round} ${seat} ${name}`
  }

  private checkTargets(seat: number, role: number, targets: readonly number[], count: number) {
    const { town } = this.game
    const mayBeDead = role === Role.diviner || role === Role.crowKeeper
    const mayBeSelf = role === Role.diviner || role === Role.demon
    const isRight = (target: number) =>
      town.people.has(target) &&
      (mayBeDead || !town.person(target).isDead) &&
      (mayBeSelf || target !== seat)
    if (new Set(targets).size !== count || !targets.every(isRight)) {
      throw new Refusal(500, '请重新选择玩家')
    }
  }

  private choose(seat: number, role: number, targets: readonly number[]) {
    const { town } = this.game
    const names = targets.map(seatName).join('和')
    let result = ''
    if (role === Role.diviner) result = divination(findsDemon(town, seat, targets))
    else if (role === Role.crowKeeper) result = readRole(town, seat, targets[0])
    else if (role === Role.butler) town.masters.set(seat, targets[0])
    else this.choices.set(seat, targets)
    this.game.log(`你选择了${names}${result && `：${result}`}`, [seat])
    this.learn(seat, result, targets)
    return result
  }

  private inform(seat: number, role: number) {
    const { town } = this.game
    if (role === Role.spy) {
      // Send the spy's list of roles to all evil players: the spy's panel promises that.
      this.game.talks.say(seat, camp, this.game.spyContent(seat))
      const names = Array.from({ length: hostSeat - 3 }, (_, other) =>
        town.people.has(other) ? magicBook(town, other, seat) : '',
      )
      return names.map((role_name) => ({ role_name }))
    }
    const result = informationFor(town, seat)!
    this.game.log(result, [seat])
    this.learn(seat, result)
    return result
  }
}
