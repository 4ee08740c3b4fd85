import { between, type Chance } from './chance'
import type { Clock, Machine } from './clock'
import type { Answer, Servers } from './server'
import type { Steps } from './steps'
import { withTexts } from './texts'

/**
 * What a line does to a call: nothing, it takes long, it never brings the call to the servers or
 * never their answer back, or it is dead and says so at once. One that loses steps does so with the
 * first try of many a step into a room or out of it, and with nothing else.
 */
export type State = 'good' | 'slow' | 'losesSteps' | 'losesCalls' | 'losesAnswers' | 'dead'
const openStates: readonly State[] = ['good', 'slow', 'losesSteps']

type Accept = Parameters<Servers['acceptSocket']>

/** What the phone holds of a long connection. */
interface Socket {
  readyState: number
  onopen?: () => void
  onmessage?: (event: { data: string }) => void
  onclose?: (event: { code: number }) => void
  onerror?: () => void
}

/** The network between one phone and the servers. */
export class Line {
  state: State = 'good'
  steps?: Steps
  /** Ends each long connection. */
  private readonly cut = new Set<() => void>()
  /** What waits for the end of an outage. */
  private held: (() => void)[] = []
  private readonly far: Machine
  /** When the last call reaches the servers. */
  private arrival = 0
  /** Ends the one over which the servers push. */
  private hangUp?: () => void

  constructor(
    private readonly clock: Clock,
    private readonly servers: Servers,
    private readonly chance: Chance,
    private readonly note: (what: string) => void,
    private readonly sendsTexts = false,
  ) {
    this.far = clock.machine()
  }

  /** What the servers push now reaches the phone. */
  get isConnected() {
    return !!this.hangUp && this.cut.has(this.hangUp)
  }

  private get isOpen() {
    return openStates.includes(this.state)
  }

  /** What an outage swallowed mostly comes once it is over; sometimes it is lost for good. */
  private repair() {
    const isLost = this.chance() < 0.3
    return new Promise<void>((resolve) => {
      if (isLost) return
      if (this.isOpen) this.far.setTimeout(() => resolve(), 500)
      else this.held.push(resolve)
    })
  }

  private written(json: string) {
    return this.sendsTexts && json ? withTexts(json) : json
  }

  private latency() {
    return this.state === 'slow' ? between(this.chance, 1000, 9000) : between(this.chance, 20, 150)
  }

  setState(state: State) {
    this.state = state
    if (!this.isOpen) return
    this.held.forEach((bring) => bring())
    this.held = []
  }

  /** The phone sleeps: its connection ends, and nobody tells it. */
  dropSockets() {
    this.cut.forEach((cut) => cut())
    this.held = []
  }

  fetchFor(phone: Machine) {
    const ask = async (url: URL, method: string, body: string): Promise<Answer> => {
      const name = `${method} ${url.pathname.slice(1)} ${shortened(url.search || body)}`
      const isMove = !/status|\/msg|profile/i.test(name)
      const step = this.steps?.send(url)
      if (step?.isFirst && this.state === 'losesSteps' && this.chance() < 0.6) {
        this.note(`lost step ${name}`)
        await new Promise(() => {})
      }
      if (this.state === 'dead') {
        await new Promise((resolve) => phone.setTimeout(resolve, 20))
        throw new TypeError('Failed to fetch')
      }
      if (this.state === 'losesCalls') {
        if (isMove) this.note(`lost call ${name}`)
        await this.repair()
      }
      const there = this.latency()
      const losesAnswer = this.state === 'losesAnswers'
      // Calls share a connection: none overtakes another.
      this.arrival = Math.max(this.arrival, this.clock.now + there / 2)
      const way = this.arrival - this.clock.now
      await new Promise((resolve) => this.far.setTimeout(resolve, way))
      const serve = () => this.servers.call(url, method, body)
      const answer = await (this.steps?.carryOut(step, serve) ?? serve())
      if (isMove) this.note(`${losesAnswer ? 'lost answer ' : ''}${name} → ${outcome(answer)}`)
      if (!answer) throw new TypeError('Failed to fetch')
      await new Promise((resolve) => phone.setTimeout(resolve, there / 2))
      // An outage that began meanwhile swallows it as well.
      if (losesAnswer || !this.isOpen) await this.repair()
      return { ...answer, text: this.written(answer.text) }
    }

    return async (address: string | URL, options: RequestInit = {}) => {
      const url = new URL(`${address}`, 'http://phone.test')
      const isCall = /^\/(api|im)\//.test(url.pathname)
      const asked = isCall
        ? ask(url, options.method ?? 'GET', `${options.body ?? ''}`)
        : Promise.resolve({ status: url.pathname.endsWith('.mp3') ? 200 : 404, text: '' })
      const aborted = new Promise<never>((_, reject) =>
        options.signal?.addEventListener('abort', () => reject(new Error('aborted'))),
      )
      const { status, text } = await Promise.race([asked, aborted])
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
    const line = this
    return class PhoneSocket implements Socket {
      static readonly OPEN = 1
      readyState = 0
      onopen?: () => void
      onmessage?: (event: { data: string }) => void
      onclose?: (event: { code: number }) => void
      onerror?: () => void
      private readonly heard = new Map<string, (data?: string) => void>()
      private readonly hangUp = () => {
        line.cut.delete(this.hangUp)
        this.heard.get('close')?.()
        this.heard.clear()
      }

      constructor(address: string) {
        line.cut.add(this.hangUp)
        phone.setTimeout(() => {
          if (this.readyState) return
          if (!line.isOpen) {
            this.readyState = 3
            this.onerror?.()
            return this.onclose?.({ code: 1006 })
          }
          this.readyState = 1
          this.onopen?.()
          const { pathname, search, searchParams } = new URL(address)
          // Nobody listens to what is said.
          if (searchParams.has('voice')) return
          line.hangUp = this.hangUp
          line.servers.acceptSocket(
            { url: pathname + search } as Accept[0],
            this.farEnd() as unknown as Accept[1],
            Buffer.alloc(0),
          )
        }, line.latency())
      }

      private farEnd() {
        const deliver = (data: string) => {
          if (!line.cut.has(this.hangUp)) return
          const bring = () =>
            void phone.setTimeout(() => {
              if (this.readyState === 1) this.onmessage?.({ data })
            }, 60)
          if (line.isOpen) bring()
          else line.held.push(bring)
        }
        return {
          on: (event: string, listener: (data?: string) => void) =>
            void this.heard.set(event, listener),
          send(text: string) {
            const { event } = JSON.parse(text) as { event: string }
            if (event !== 'heartbeat') line.note(`push ${event}`)
            deliver(line.written(text))
          },
          close: this.hangUp,
          terminate: this.hangUp,
        }
      }

      send(text: string) {
        const bring = () => void line.far.setTimeout(() => this.heard.get('message')?.(text), 60)
        if (line.isOpen) bring()
        else line.held.push(bring)
      }

      close() {
        this.readyState = 3
        this.hangUp()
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

const outcome = (answer?: Answer) => {
  if (!answer) return 'cut'
  const [, code = `${answer.status}`] = /"(?:errno|code)":"?(\d+)/.exec(answer.text) ?? []
  return code
}
