/*
 * Runs all simulated servers on one HTTP port of this machine. The first segment of a request's
 * path selects the service, and paths that match none go to the app, if there is one. WebSocket
 * connections arrive as upgrades and bypass that choice. Starting creates the app, finds a port,
 * publishes it in the shared site object and then seeds the players.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { type AppFileServer, builtApp, devApp } from './app'
import { serveContent } from './content'
import { control, serveControl } from './control'
import { serveProvider } from './money/provider'
import { serveOutbox, servePage } from './pages'
import { serveCall } from './router'
import { site } from './site'
import { acceptSocket, dropConnections } from './sockets'
import { seed } from './seed'
import { serveStorage } from './storage'
import { ownEntry } from './world'

export interface SandboxOptions {
  /** Port of the servers; 0 = any free port. If the port is taken, the servers try the next one. */
  readonly port?: number
  /** Content of "/": the sources through Vite, the production build, or nothing. */
  readonly app?: 'dev' | 'built' | 'none'
}

export interface Sandbox {
  /**
   * Ends with a slash, so append paths without a leading one.
   */
  readonly url: string
  readonly control: typeof control
  close(): Promise<void>
}

type Serve = (request: IncomingMessage, response: ServerResponse) => void | Promise<void>

const services: Readonly<Record<string, Serve>> = {
  api: (request, response) => serveCall('api', request, response),
  im: (request, response) => serveCall('im', request, response),
  content: serveContent,
  storage: serveStorage,
  web: servePage,
  provider: serveProvider,
}

/** Services with SMS codes and switches. They refuse requests from pages of other sites. */
const privateServices: Readonly<Record<string, Serve>> = {
  outbox: serveOutbox,
  sandbox: serveControl,
}

/**
 * The pattern covers the whole header: localhost:5173 matches, localhost.test doesn't, and neither
 * does a missing header.
 */
const isLoopback = (host = ''): boolean => /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/.test(host)

function serve(
  request: IncomingMessage,
  response: ServerResponse,
  app?: AppFileServer,
): void | Promise<void> {
  // For /api/u/wallet?uId=1 the name is api. For / or /?a=1 it is empty, which leads to the app.
  const name = (request.url ?? '/').split(/[/?]/)[1] ?? ''
  const privateService = ownEntry(privateServices, name)
  if (privateService) {
    // Clients other than browsers don't send this header and pass. A page from another port of the
    // same host counts as same-site and is refused.
    const foreign = /^(cross|same)-site$/.test(String(request.headers['sec-fetch-site']))
    if (foreign || !isLoopback(request.headers.host)) return void response.writeHead(403).end()
    return privateService(request, response)
  }
  const service = ownEntry(services, name)
  if (!service) return app ? app.serve(request, response) : void response.writeHead(404).end()
  // The phone apps load their pages from another origin, so allow requests from all origins.
  response.setHeader('access-control-allow-origin', '*')
  if (request.method !== 'OPTIONS') return service(request, response)
  response.setHeader('access-control-allow-methods', 'GET, POST, PUT, DELETE')
  response.setHeader('access-control-allow-headers', 'content-type')
  response.writeHead(204).end()
}

function listen(http: Server, port: number): Promise<number> {
  return new Promise((resolve, reject) => {
    http.once('error', (error: NodeJS.ErrnoException) => {
      // Tries again with the next port until one is free. Other errors reject the promise.
      if (error.code === 'EADDRINUSE') resolve(listen(http, port + 1))
      else reject(error)
    })
    http.listen(port, '127.0.0.1', () => {
      http.removeAllListeners('error')
      resolve((http.address() as AddressInfo).port)
    })
  })
}

export async function startSandbox(options: SandboxOptions = {}): Promise<Sandbox> {
  let app: AppFileServer | undefined
  const http = createServer(async (request, response) => {
    try {
      // Without await, a rejected promise of a service would escape the catch below.
      await serve(request, response, app)
    } catch (error) {
      console.error('sandbox:', error)
      if (!response.headersSent) response.writeHead(500)
      response.end()
    }
  })
  http.on('upgrade', (request, socket, head) => {
    if (request.url?.startsWith('/wss/default.io?')) acceptSocket(request, socket, head)
    else if (options.app !== 'dev') socket.destroy()
  })
  if (options.app === 'dev') app = await devApp(http)
  if (options.app === 'built') app = builtApp()
  site.host = `127.0.0.1:${await listen(http, options.port ?? 0)}`
  // Seeds once per process, so a second sandbox in the same process shares the players of the
  // first.
  seed()
  return {
    url: `${site.origin}/`,
    control,
    async close() {
      // Upgraded sockets aren't covered by closeAllConnections, so drop them separately. Open
      // connections would keep http.close waiting.
      dropConnections()
      await app?.close()
      http.closeAllConnections()
      await new Promise((resolve) => http.close(resolve))
    },
  }
}
