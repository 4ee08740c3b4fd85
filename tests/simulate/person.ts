import type { Programs } from './bundle'
import { chanceFrom, type Chance } from './chance'
import { Clock } from './clock'
import { Line } from './line'
import { type Phone, startPhone } from './phone'
import { act, isInRoom } from './player'
import { closePanels, textsOn } from './screen'
import type { Servers } from './server'
import { Steps } from './steps'
import type { Trouble } from './trouble'

export type Room = ReturnType<Servers['lobby']['open']>
export type Player = ReturnType<Servers['createPlayer']>

/** The one room of a run, and what belongs to all who are in it. */
export interface Stage {
  readonly programs: Programs
  readonly clock: Clock
  readonly servers: Servers
  readonly room: Room
  /** completes the path of the room's page */
  readonly letter: string
  readonly sendsTexts?: boolean
}

interface Traits {
  readonly player: Player
  readonly forLine: Chance
  readonly forPhone: Chance
  readonly note: (what: string) => void
  readonly find: (rule: string, detail: string) => void
  readonly complain: (text: string) => void
}

/** Somebody with an account and a phone, on which he opens the app anew now and then. */
export class Person {
  phone!: Phone
  readonly player: Player
  readonly line: Line
  private readonly storage = new Map<string, string>()

  constructor(
    private readonly stage: Stage,
    private readonly traits: Traits,
  ) {
    const { clock, servers, sendsTexts } = stage
    this.player = traits.player
    const deviceId = `phone${this.player.record.userBase.tolvaneId}`
    const kept = {
      uid: servers.signIn(this.player, deviceId),
      userInfo: this.player.record,
      deviceId,
      realNameStatus: 1,
      youngStatus: '2',
    }
    for (const [key, value] of Object.entries(kept)) this.storage.set(key, JSON.stringify(value))
    this.line = new Line(clock, servers, traits.forLine, traits.note, sendsTexts)
    const roomOf = (gId: number) => servers.lobby.find(gId)?.room.zId
    this.line.steps = new Steps(roomOf, () => this.place, traits.find)
  }

  /** Opens the app in the room, or where it was when it ended. */
  async open(address = this.roomAddress) {
    const { programs, clock } = this.stage
    const { forPhone: chance, complain } = this.traits
    const { line, storage } = this
    this.phone = await startPhone({
      program: programs.app,
      clock,
      line,
      chance,
      storage,
      address,
      complain,
    })
  }

  private get roomAddress() {
    const { room, letter } = this.stage
    const page = `/pages/affair/game${letter}/game${letter}`
    return `http://phone.test/#${page}?gId=${room.table.gId}&zId=${room.zId}`
  }

  async suffer({ kind }: Trouble) {
    const { phone, line } = this
    if (kind === 'reload') {
      const { address } = phone
      await phone.end()
      await this.open(address)
    } else if (kind === 'locked') {
      await phone.setHidden(true)
      line.dropSockets()
      phone.machine.isAsleep = true
    } else line.setState(kind)
  }

  async recover({ kind }: Trouble) {
    if (kind === 'locked') {
      this.phone.machine.isAsleep = false
      await this.phone.setHidden(false)
      // He answers the question that stood there when he locked it.
      if (this.phone.game.isStart && isInRoom(this.phone))
        this.traits.note(`at once: ${await act(this.phone, this.traits.forPhone)}`)
    }
    this.line.setState('good')
  }

  /** Where the servers have him. */
  private get place() {
    const { room, table } = this.stage.servers.lobby.placeOf(this.player) ?? {}
    if (!room) return 'out'
    return `${table!.sitterOf(this.player) ? 'seated' : 'watching'} in ${room.zId}`
  }

  /** What the servers would tell him now. */
  truth() {
    const { servers, room } = this.stage
    servers.lobby.step()
    const status = servers.statusFor(servers.lobby, { room, table: room.table }, this.player)
    return { ...status, votes: servers.rooms.votesSeenBy(this.player) }
  }

  /**
   * The same screen on a phone that joins now, while the servers' time stands still. Nothing when a panel
   * has opened there that only its own button closes, as the player may have done.
   */
  async joinAfresh() {
    const { programs, clock, servers, sendsTexts } = this.stage
    const own = new Clock(clock.now)
    const fresh = await startPhone({
      program: programs.app,
      clock: own,
      line: new Line(own, servers, chanceFrom(1), () => {}, sendsTexts),
      chance: chanceFrom(1),
      storage: new Map(Object.entries({ ...this.phone.window.localStorage })),
      address: this.phone.address,
      complain: () => {},
    })
    await own.pass(6000)
    const isClear = await closePanels(fresh, (ms) => own.pass(ms))
    const texts = textsOn(fresh)
    await fresh.end()
    return isClear ? texts : undefined
  }
}
