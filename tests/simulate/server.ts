import * as crypto from 'node:crypto'
import { createRequire } from 'node:module'
import { fileURLToPath } from 'node:url'
import { type Chance, mathOf, randomBetween } from './chance'
import type { Clock } from './clock'

type Exports = typeof import('./servers')
type Serve = Parameters<Exports['serveCall']>

const required = createRequire(import.meta.url)
const sandbox = new URL('../../sandbox/', import.meta.url)

/** Returns Node's `crypto`, but with random values from `chance`: the same in each run. */
const cryptoFrom = (chance: Chance) => {
  const randomBytes = (size: number) =>
    Buffer.from(Array.from({ length: size }, () => Math.floor(chance() * 256)))
  return {
    ...crypto,
    randomBytes,
    randomInt: (...range: [number] | [number, number]) =>
      Math.floor(randomBetween(chance, range.length > 1 ? range[0] : 0, range.at(-1)!)),
    randomUUID: () => randomBytes(16).toString('hex'),
  }
}

/** Skips the handshake: the simulated network passes in its own object as the WebSocket. */
class WebSocketServer {
  handleUpgrade(_request: unknown, socket: unknown, _head: unknown, open: (ws: unknown) => void) {
    open(socket)
  }
}

const names = ['required', 'importMeta', 'console', 'Date', 'Math', 'setTimeout', 'clearTimeout']

export interface Reply {
  readonly status: number
  readonly text: string
}

/** Starts new local servers, without their permanent rooms. */
export const startServers = (program: string, clock: Clock, chance: Chance) => {
  const machine = clock.machine()
  const sleep = (ms: number) =>
    ms ? new Promise((resolve) => machine.setTimeout(resolve, ms)) : Promise.resolve()
  const modules: Readonly<Record<string, object>> = {
    'node:crypto': cryptoFrom(chance),
    'node:timers/promises': { setTimeout: sleep },
    ws: { WebSocketServer },
  }
  const servers = new Function(...names, `'use strict';{${program}}`)(
    (name: string) => modules[name] ?? required(name),
    { url: `${sandbox}index.ts`, dirname: fileURLToPath(new URL('content', sandbox)) },
    console,
    clock.date(),
    mathOf(chance),
    // The servers call `unref` on their timers.
    (run: () => void, ms: number) => {
      const id = machine.setTimeout(run, ms)
      return { unref() {}, [Symbol.toPrimitive]: () => id }
    },
    machine.clear,
  ) as Exports
  servers.site.host = 'phone.test'
  servers.lobby.rooms.clear()

  return {
    ...servers,
    /** Sends one request. Resolves with undefined if the servers close the connection. */
    request: (url: URL, method: string, body: string) =>
      new Promise<Reply | undefined>((resolve) => {
        const host = url.pathname.startsWith('/im/') ? 'im' : 'api'
        const request = {
          url: url.pathname + url.search,
          method,
          socket: { destroy: () => resolve(undefined) },
          async *[Symbol.asyncIterator]() {
            yield Buffer.from(body)
          },
        }
        let status = 200
        const response = {
          setHeader() {},
          writeHead(code: number) {
            status = code
            return response
          },
          end: (text = '') => resolve({ status, text }),
        }
        void servers.serveCall(
          host,
          request as unknown as Serve[1],
          response as unknown as Serve[2],
        )
      }),
  }
}

/** Settings that make the local servers as strict as the servers of some operators. */
const strictSwitches = ['forgetsRequests', 'unseatsSpectators', 'refusesSecondLeave'] as const

/** Sets the strict switches by the seed, and returns the names of those that are on. */
export const setStrictSwitches = ({ switches }: Servers, seed: number) => {
  for (const [index, name] of strictSwitches.entries()) switches[name] = !!((seed >> index) & 1)
  return strictSwitches.filter((name) => switches[name])
}

export type Servers = ReturnType<typeof startServers>
