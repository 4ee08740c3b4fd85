// @vitest-environment node
import type { AddressInfo } from 'node:net'
import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket, WebSocketServer } from 'ws'
import { openSocket } from './socket'

// `openSocket` looks up the global `WebSocket` at each call, so replacing it after the import is
// early enough.
vi.stubGlobal('WebSocket', WebSocket)
/**
 * Port 0 lets the system choose a free port, which the test reads from `address()`.
 */
const server = new WebSocketServer({ port: 0, host: '127.0.0.1' })
afterAll(() => server.close())

it('a closed connection calls no more callbacks, while another one still does', async () => {
  server.on('connection', (peer) => peer.on('message', () => peer.send('hello')))
  const url = `ws://127.0.0.1:${(server.address() as AddressInfo).port}`
  const events: string[] = []
  const open = (name: string) => {
    const task = openSocket(url)
    // The socket is still connecting, so `send` must drop this text: `ws` would throw.
    task.send('too early')
    task.onMessage = (text) => events.push(`${name} ${text}`)
    task.onClose = () => events.push(`${name} closed`)
    return new Promise<typeof task>((opened) => (task.onOpen = () => opened(task)))
  }
  const first = await open('first')
  const second = await open('second')
  first.send('hi')
  // From here on, neither the answer to "hi" nor the end of the first connection may appear in
  // `events`.
  first.close()
  second.send('hi')
  await vi.waitFor(() => expect(events).toEqual(['second hello']))
  // Once the server has dropped the first connection, the loop below closes just the second.
  await vi.waitFor(() => expect(server.clients.size).toBe(1))
  server.clients.forEach((peer) => peer.close())
  await vi.waitFor(() => expect(events).toEqual(['second hello', 'second closed']))
})
