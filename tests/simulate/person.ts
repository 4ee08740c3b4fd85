import type { Programs } from './bundle'
import { type Chance, chanceFrom } from './chance'
import { Clock } from './clock'
import { Network } from './network'
import { type Phone, startPhone } from './phone'
import { act, isInRoom } from './player'
import { RoomActionCheck } from './roomActionCheck'
import { closePanels, textsOn } from './screen'
import type { Servers } from './server'
import type { Trouble } from './trouble'

export type Room = ReturnType<Servers['lobby']['open']>
export type Player = ReturnType<Servers['createPlayer']>

/** The room of a run, and everything else that its players share. */
export interface RunContext {
  readonly programs: Programs
  readonly clock: Clock
  readonly servers: Servers
  readonly room: Room
  /** Last letter of the room page's path, e.g. "B" for `gameB`; "" for `game`. */
  readonly pageSuffix: string
  readonly sendsTexts?: boolean
}

interface PersonOptions {
  readonly player: Player
  readonly networkChance: Chance
  readonly phoneChance: Chance
  readonly note: (what: string) => void
  readonly report: (rule: string, detail: string) => void
  readonly reportError: (text: string) => void
}

/** A real player with an account and a phone, on which the app is restarted now and then. */
export class Person {
  phone!: Phone
  readonly player: Player
  readonly network: Network
  private readonly storage = new Map<string, string>()

  constructor(
    private readonly context: RunContext,
    private readonly options: PersonOptions,
  ) {
    const { clock, servers, sendsTexts } = context
    this.player = options.player
    const deviceId = `phone${this.player.record.userBase.tolvaneId}`
    const stored = {
      uid: servers.signIn(this.player, deviceId),
      userInfo: this.player.record,
      deviceId,
      realNameStatus: 1,
      youngStatus: '2',
    }
    for (const [key, value] of Object.entries(stored)) this.storage.set(key, JSON.stringify(value))
    this.network = new Network(clock, servers, options.networkChance, options.note, sendsTexts)
    const roomOf = (gId: number) => servers.lobby.find(gId)?.room.zId
    this.network.roomActions = new RoomActionCheck(roomOf, () => this.currentPlace, options.report)
  }

  /** Opens the app in the room, or at another address. */
  async open(address = this.roomAddress) {
    const { programs, clock } = this.context
    const { phoneChance: chance, reportError } = this.options
    const { network, storage } = this
    this.phone = await startPhone({
      program: programs.app,
      clock,
      network,
      chance,
      storage,
      address,
      reportError,
    })
  }

  private get roomAddress() {
    const { room, pageSuffix } = this.context
    const page = `/pages/affair/game${pageSuffix}/game${pageSuffix}`
    return `http://phone.test/#${page}?gId=${room.table.gId}&zId=${room.zId}`
  }

  async startTrouble({ kind }: Trouble) {
    const { phone, network } = this
    if (kind === 'reload') {
      const { address } = phone
      await phone.end()
      await this.open(address)
    } else if (kind === 'locked') {
      await phone.setHidden(true)
      network.dropSockets()
      phone.machine.isAsleep = true
    } else network.setState(kind)
  }

  async endTrouble({ kind }: Trouble) {
    if (kind === 'locked') {
      this.phone.machine.isAsleep = false
      await this.phone.setHidden(false)
      // Tap at once: the phone may still show the state from before it was locked.
      if (this.phone.game.isStart && isInRoom(this.phone))
        this.options.note(`after unlocking: ${await act(this.phone, this.options.phoneChance)}`)
    }
    this.network.setState('good')
  }

  /** The player's room according to the servers, e.g. "seated in 1002"; "out" = in no room. */
  private get currentPlace() {
    const { room, table } = this.context.servers.lobby.placeOf(this.player) ?? {}
    if (!room) return 'out'
    return `${table!.sitterOf(this.player) ? 'seated' : 'spectator'} in ${room.zId}`
  }

  /** Returns the status that the servers would send to the player now. */
  serverStatus() {
    const { servers, room } = this.context
    servers.lobby.step()
    const status = servers.statusFor(servers.lobby, { room, table: room.table }, this.player)
    return { ...status, votes: servers.rooms.votesSeenBy(this.player) }
  }

  /**
   * Opens the same page on a new phone, and returns its texts. Meanwhile, no time passes on the
   * servers. Returns undefined if going back can't close all panels on the new phone: the player
   * may have closed them with the panels' own buttons.
   */
  async textsOnNewPhone() {
    const { programs, clock, servers, sendsTexts } = this.context
    const newClock = new Clock(clock.now)
    const newPhone = await startPhone({
      program: programs.app,
      clock: newClock,
      network: new Network(newClock, servers, chanceFrom(1), () => {}, sendsTexts),
      chance: chanceFrom(1),
      storage: new Map(Object.entries({ ...this.phone.window.localStorage })),
      address: this.phone.address,
      reportError: () => {},
    })
    await newClock.pass(6000)
    const isClosed = await closePanels(newPhone, (ms) => newClock.pass(ms))
    const texts = textsOn(newPhone)
    await newPhone.end()
    return isClosed ? texts : undefined
  }
}
