// @vitest-environment node
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { text } from 'node:stream/consumers'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { http } from './http'

const routes: Record<string, (request: IncomingMessage, response: ServerResponse) => void> = {
  '/refused': (_, response) => response.writeHead(500).end('{"code":500}'),
  '/text': (_, response) => response.end('<html>'),
  '/silent': () => {},
  '/halfway': (_, response) => response.writeHead(200, { 'Content-Length': 9 }).write('{'),
  '/cut': (request) => request.socket.destroy(),
  '/echo': async (request, response) => {
    const { url, headers } = request
    response.end(JSON.stringify({ url, type: headers['content-type'], body: await text(request) }))
  },
}

let server: Server
let origin: string

beforeAll(async () => {
  server = createServer((request, response) => {
    response.setHeader('Access-Control-Allow-Origin', '*')
    routes[request.url!.split('?')[0]!]!(request, response)
  })
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening))
  origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
})

afterAll(() => {
  server.closeAllConnections()
  server.close()
})

it('resolves with any answer', async () => {
  expect(await http({ url: `${origin}/refused` })).toMatchObject({
    status: 500,
    body: { code: 500 },
  })
  expect((await http({ url: `${origin}/text` })).body).toBe('<html>')
})

it.each([
  ['/cut', undefined, 'request:fail'],
  ['/silent', 60, 'request:fail timeout'],
  ['/halfway', 60, 'request:fail timeout'],
])('rejects without an answer: %s', async (path, timeout, errMsg) => {
  await expect(http({ url: origin + path, timeout })).rejects.toEqual({ errMsg })
})

it('sends fields in the query or as a form', async () => {
  const fields = { a: '+1 - 268&', uId: 7, none: undefined }
  const encoded = 'a=%2B1%20-%20268%26&uId=7'
  expect((await http({ url: `${origin}/echo?x=1`, query: fields })).body).toMatchObject({
    url: `/echo?x=1&${encoded}`,
  })
  expect((await http({ url: `${origin}/echo`, method: 'POST', form: fields })).body).toEqual({
    url: '/echo',
    type: 'application/x-www-form-urlencoded; charset=UTF-8',
    body: encoded,
  })
})
