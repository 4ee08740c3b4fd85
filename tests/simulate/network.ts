import { type Chance, randomBetween } from './chance'
import type { Clock, Machine } from './clock'
import type { RoomActionCheck } from './roomActionCheck'
import type { Reply, Servers } from './server'
import { stringifyNumbers } from './stringifyNumbers'

/**
 * State of a phone's connection. "slow": requests and replies are late. "losesRequests" and
 * "losesReplies": requests or replies wait until the state ends, and some are lost. "offline":
 * requests fail at once. "losesRoomActions": most new requests to join, watch or leave a room are
 * lost.
 */
export type NetworkState =
  'good' | 'slow' | 'losesRoomActions' | 'losesRequests' | 'losesReplies' | 'offline'
const workingStates: readonly NetworkState[] = ['good', 'slow', 'losesRoomActions']

type Accept = Parameters<Servers['acceptSocket']>

/** Properties of a WebSocket that the app uses. */
interface Socket {
  readyState: number
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: (event: { code: number }) => void
  onerror?: () => void
}

/** The simulated network between one phone and the servers. */
export class Network {
  state: NetworkState = 'good'
  roomActions?: RoomActionCheck
  /** Functions that close the phone's WebSockets. */
  private readonly openSockets = new Set<() => void>()
  /** Functions that deliver the requests, replies and pushes that were held back in an outage. */
  private delayed: (() => void)[] = []
  private readonly serverTimers: Machine
  /** Virtual time at which the newest request arrives, in ms: later ones can't overtake it. */
  private lastArrival = 0
  /** Closes the WebSocket over which the servers send pushes. */
  private closePushSocket?: () => void

  constructor(
    private readonly clock: Clock,
    private readonly servers: Servers,
    private readonly chance: Chance,
    private readonly note: (what: string) => void,
    private readonly sendsTexts = false,
  ) {
    this.serverTimers = clock.machine()
  }

  /** Whether the phone has a WebSocket over which the servers can send pushes. */
  get isConnected() {
    return !!this.closePushSocket && this.openSockets.has(this.closePushSocket)
  }

  private get isWorking() {
    return workingStates.includes(this.state)
  }

  /** Resolves after the outage; in 30 % of cases never: then the request or reply is lost. */
  private waitForRepair() {
    const isLost = this.chance() < 0.3
    return new Promise<void>((resolve) => {
      if (isLost) return
      if (this.isWorking) this.serverTimers.setTimeout(() => resolve(), 500)
      else this.delayed.push(resolve)
    })
  }

  private encode(json: string) {
    return this.sendsTexts && json ? stringifyNumbers(json) : json
  }

  private latency() {
    return this.state === 'slow'
      ? randomBetween(this.chance, 1000, 9000)
      : randomBetween(this.chance, 20, 150)
  }

  setState(state: NetworkState) {
    this.state = state
    if (!this.isWorking) return
    this.delayed.forEach((deliver) => deliver())
    this.delayed = []
  }

  /** Closes all WebSockets without an event on the phone, as when a phone falls asleep. */
  dropSockets() {
    this.openSockets.forEach((disconnect) => disconnect())
    this.delayed = []
  }

  fetchFor(phone: Machine) {
    const request = async (url: URL, method: string, body: string): Promise<Reply> => {
      const name = `${method} ${url.pathname.slice(1)} ${shortened(url.search || body)}`
      const isMove = !/status|\/msg|profile/i.test(name)
      const action = this.roomActions?.send(url)
      if (action?.isFirst && this.state === 'losesRoomActions' && this.chance() < 0.6) {
        this.note(`lost room action ${name}`)
        await new Promise(() => {})
      }
      if (this.state === 'offline') {
        await new Promise((resolve) => phone.setTimeout(resolve, 20))
        throw new TypeError('Failed to fetch')
      }
      if (this.state === 'losesRequests') {
        if (isMove) this.note(`lost request ${name}`)
        await this.waitForRepair()
      }
      const latency = this.latency()
      const losesReply = this.state === 'losesReplies'
      // Requests share one connection, so they arrive in the order in which they were sent.
      this.lastArrival = Math.max(this.lastArrival, this.clock.now + latency / 2)
      const delay = this.lastArrival - this.clock.now
      await new Promise((resolve) => this.serverTimers.setTimeout(resolve, delay))
      const serve = () => this.servers.request(url, method, body)
      const reply = await (this.roomActions?.carryOut(action, serve) ?? serve())
      if (isMove) this.note(`${losesReply ? 'lost reply ' : ''}${name} → ${outcome(reply)}`)
      if (!reply) throw new TypeError('Failed to fetch')
      await new Promise((resolve) => phone.setTimeout(resolve, latency / 2))
      // An outage that began after the request was sent also affects the reply.
      if (losesReply || !this.isWorking) await this.waitForRepair()
      return { ...reply, text: this.encode(reply.text) }
    }

    return async (address: string | URL, options: RequestInit = {}) => {
      const url = new URL(`${address}`, 'http://phone.test')
      const isRequest = /^\/(api|im)\//.test(url.pathname)
      const reply = isRequest
        ? request(url, options.method ?? 'GET', `${options.body ?? ''}`)
        : Promise.resolve({ status: url.pathname.endsWith('.mp3') ? 200 : 404, text: '' })
      const aborted = new Promise<never>((_, reject) =>
        options.signal?.addEventListener('abort', () => reject(new Error('aborted'))),
      )
      const { status, text } = await Promise.race([reply, aborted])
      return {
        status,
        ok: status === 200,
        headers: new Map<string, string>(),
        text: async () => text,
        json: async () => JSON.parse(text) as unknown,
        arrayBuffer: async () => new ArrayBuffer(0),
        blob: async () => new Blob([text]),
        body: null,
      }
    }
  }

  socketFor(phone: Machine) {
    // eslint-disable-next-line @typescript-eslint/no-this-alias -- the class below has its own
    const network = this
    return class PhoneSocket implements Socket {
      static readonly OPEN = 1
      readyState = 0
      onopen?: () => void
      onmessage?: (event: { data: string }) => void
      onclose?: (event: { code: number }) => void
      onerror?: () => void
      private readonly listeners = new Map<string, (data?: string) => void>()
      private readonly disconnect = () => {
        network.openSockets.delete(this.disconnect)
        this.listeners.get('close')?.()
        this.listeners.clear()
      }

      constructor(address: string) {
        network.openSockets.add(this.disconnect)
        phone.setTimeout(() => {
          if (this.readyState) return
          if (!network.isWorking) {
            this.readyState = 3
            this.onerror?.()
            return this.onclose?.({ code: 1006 })
          }
          this.readyState = 1
          this.onopen?.()
          const { pathname, search, searchParams } = new URL(address)
          // Voice isn't transmitted, so the servers don't need to know about this WebSocket.
          if (searchParams.has('voice')) return
          network.closePushSocket = this.disconnect
          network.servers.acceptSocket(
            { url: pathname + search } as Accept[0],
            this.serverSocket() as unknown as Accept[1],
            Buffer.alloc(0),
          )
        }, network.latency())
      }

      private serverSocket() {
        const deliver = (data: string) => {
          if (!network.openSockets.has(this.disconnect)) return
          const sendText = () =>
            void phone.setTimeout(() => {
              if (this.readyState === 1) this.onmessage?.({ data })
            }, 60)
          if (network.isWorking) sendText()
          else network.delayed.push(sendText)
        }
        return {
          on: (event: string, listener: (data?: string) => void) =>
            void this.listeners.set(event, listener),
          send(text: string) {
            const { event } = JSON.parse(text) as { event: string }
            if (event !== 'heartbeat') network.note(`push ${event}`)
            deliver(network.encode(text))
          },
          close: this.disconnect,
          terminate: this.disconnect,
        }
      }

      send(text: string) {
        const sendText = () =>
          void network.serverTimers.setTimeout(() => this.listeners.get('message')?.(text), 60)
        if (network.isWorking) sendText()
        else network.delayed.push(sendText)
      }

      close() {
        this.readyState = 3
        this.disconnect()
      }
    }
  }
}

const shortened = (query: string) =>
  [...new URLSearchParams(query)]
    .filter(([name]) => !/^(uId|sig|lastMId|gId|gameId|appSource|deviceId)$/.test(name))
    .map((pair) => pair.join('='))
    .join('&')
    .slice(0, 120)

const outcome = (reply?: Reply) => {
  if (!reply) return 'no reply'
  const [, code = `${reply.status}`] = /"(?:errno|code)":"?(\d+)/.exec(reply.text) ?? []
  return code
}
