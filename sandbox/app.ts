/*
 * Serves the app's files to the sandbox in one of two ways behind the same interface. devApp lets
 * Vite answer each request from the sources, whereas builtApp answers from a finished build and
 * keeps each file, plain and compressed, in memory. Whoever creates a server calls serve for each
 * request and close at the end.
 */
import { readFile } from 'node:fs/promises'
import type { IncomingMessage, Server, ServerResponse } from 'node:http'
import { extname, join, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzip } from 'node:zlib'

type Serve = (request: IncomingMessage, response: ServerResponse) => void | Promise<void>

export interface AppFileServer {
  readonly serve: Serve
  close(): Promise<void>
}

const root = fileURLToPath(new URL('..', import.meta.url))

export async function devApp(http: Server): Promise<AppFileServer> {
  // Imported only here, so that serving a finished build doesn't load Vite.
  const { createServer } = await import('vite')
  const vite = await createServer({
    root,
    appType: 'spa',
    server: { middlewareMode: true, hmr: { server: http } },
  })
  // Read `vite.middlewares` for each request: Vite replaces it when its configuration changes.
  return {
    serve: (request, response) => vite.middlewares(request, response),
    close: () => vite.close(),
  }
}

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.ico': 'image/x-icon',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.mp3': 'audio/mpeg',
  '.wav': 'audio/wav',
  '.wasm': 'application/wasm',
}

const encoders = {
  br: (body: Buffer) =>
    promisify(brotliCompress)(body, { params: { [constants.BROTLI_PARAM_QUALITY]: 9 } }),
  gzip: promisify(gzip),
} as const

/** Serves the production build like a real web server: compressed, with caching. */
export function builtApp(dist = process.env.APP_BUILD ?? join(root, 'dist')): AppFileServer {
  // Holds promises, not finished bodies, so that simultaneous requests share one read or
  // compression. A file that changes after it was read is served in its old form until a new
  // server is created.
  const bodies = new Map<string, Promise<Buffer>>()
  const once = (name: string, make: () => Promise<Buffer>): Promise<Buffer> => {
    let body = bodies.get(name)
    if (!body) {
      body = make()
      bodies.set(name, body)
      // Forgets a failure, so that the next request tries again. The caller still gets the error,
      // because it awaits the promise itself.
      body.catch(() => bodies.delete(name))
    }
    return body
  }
  const read = (path: string): Promise<Buffer> => once(path, () => readFile(join(dist, path)))

  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      const { pathname } = new URL(request.url ?? '/', 'http://sandbox')
      // Decoding comes before normalizing, so that dots next to an encoded slash are resolved too:
      // /a/..%2fb.js becomes /b.js.
      const asked = normalize(decodeURIComponent(pathname))
      // A path without an extension is a page of the app, which index.html handles: /room/5 gets
      // the page, but a missing /x.js gets a 404.
      const path = extname(asked) ? asked : '/index.html'
      const extension = extname(path)
      const text = /text|json|svg|wasm|ttf/.test(types[extension] ?? '')
      const accepted = String(request.headers['accept-encoding'])
      const encoding = text && (['br', 'gzip'] as const).find((name) => accepted.includes(name))
      // Must come before writeHead: if the file is missing, the 404 below can still be sent.
      const plain = await read(path)
      const body = encoding
        ? await once(`${path} ${encoding}`, () => encoders[encoding](plain))
        : plain
      response.writeHead(200, {
        'content-type': types[extension] ?? 'application/octet-stream',
        'content-length': body.length,
        'cache-control': path.startsWith('/assets/')
          ? 'max-age=31536000, immutable'
          : extension === '.html'
            ? 'no-cache'
            : 'max-age=3600',
        vary: 'accept-encoding',
        ...(encoding && { 'content-encoding': encoding }),
      })
      response.end(request.method === 'HEAD' ? undefined : body)
    } catch {
      response.writeHead(404).end()
    }
  }
  return { serve, close: () => Promise.resolve() }
}
