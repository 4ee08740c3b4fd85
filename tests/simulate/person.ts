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

/** The one room of a run, and what belongs to all who are in it. */
export interface RunContext {
  readonly programs: Programs
  readonly clock: Clock
  readonly servers: Servers
  readonly room: Room
  /** completes the path of the room's page */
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

/** Somebody with an account and a phone, on which he opens the app anew now and then. */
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

  /** Opens the app in the room, or where it was when it ended. */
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
      // He answers the question that stood there when he locked it.
      if (this.phone.game.isStart && isInRoom(this.phone))
        this.options.note(`after unlocking: ${await act(this.phone, this.options.phoneChance)}`)
    }
    this.network.setState('good')
  }

  /** Where the servers have him. */
  private get currentPlace() {
    const { room, table } = this.context.servers.lobby.placeOf(this.player) ?? {}
    if (!room) return 'out'
    return `${table!.sitterOf(this.player) ? 'seated' : 'spectator'} in ${room.zId}`
  }

  /** What the servers would tell him now. */
  serverStatus() {
    const { servers, room } = this.context
    servers.lobby.step()
    const status = servers.statusFor(servers.lobby, { room, table: room.table }, this.player)
    return { ...status, votes: servers.rooms.votesSeenBy(this.player) }
  }

  /**
   * The same screen on a phone that joins now, while the servers' time stands still. Nothing when a panel
   * has opened there that only its own button closes, as the player may have done.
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
