/*
 * Answers requests for media and keeps each result in memory under its path. In `/x/gift/abc.png`,
 * the second part chooses the maker and the last part names the file, whose stem the maker looks
 * up. If the maker finds nothing, the answer is a 404 and nothing is stored; otherwise the buffer
 * or promise goes into `made`, and the response awaits it from there.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { giftDesigns } from '../gifts'
import { medalDesigns } from '../medals'
import { releaseFile } from '../releases'
import { animation } from './animation'
import { picture } from './pictures'
import { groupPicture, qrCode } from './posters'
import { sound } from './sounds'

type Made = Buffer | Promise<Buffer> | undefined

async function giftAnimation(icon: string, colour: string): Promise<Buffer> {
  return animation(
    await picture(icon, colour, 300),
    300,
    await picture('polar-star', '#ffe28a', 60),
    60,
  )
}

const makers: Readonly<Record<string, (stem: string, file: string) => Made>> = {
  gift(stem) {
    const design = giftDesigns.get(stem)
    return design && picture(design.icon, design.colour)
  },
  svga(stem) {
    const design = giftDesigns.get(stem)
    return design && giftAnimation(design.icon, design.colour)
  },
  medal(stem) {
    // Grey medals have no design of their own: `abc-grey` finds the design of `abc`, and only the
    // colour differs.
    const design = medalDesigns.find(({ icon }) => icon === stem.replace('-grey', ''))
    return design && picture(design.icon, stem.endsWith('-grey') ? '#b5b3c0' : design.colour, 240)
  },
  qr: qrCode,
  addGroupImgs: groupPicture,
  update: (_stem, file) => releaseFile(file),
}

const types: Readonly<Record<string, string>> = {
  png: 'image/png',
  jpg: 'image/jpeg',
  gif: 'image/gif',
  mp3: 'audio/mpeg',
  sig: 'text/plain',
}

const made = new Map<string, Made>()

function make(category: string, file: string): Made {
  // Splits at the last dot only: `a.b.png` gives `a.b` and `png`.
  const [stem = '', extension = ''] = file.split(/\.(?=\w+$)/)
  if (extension === 'mp3') return sound(category, file)
  // Accepts own keys only, so that a category such as `constructor` gets a 404 instead of an
  // inherited function.
  return Object.hasOwn(makers, category) ? makers[category]?.(stem, file) : undefined
}

/** Serves pictures, animations, sounds and packages, each created or read at its first request. */
export async function serveContent(
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { pathname } = new URL(request.url ?? '/', 'http://sandbox')
  const [, , category = '', ...rest] = pathname.split('/')
  const file = rest.at(-1) ?? ''
  if (!made.has(pathname)) {
    const body = make(category, file)
    if (!body) return void response.writeHead(404).end()
    // Stored before the promise settles, so that requests arriving meanwhile share one run.
    made.set(pathname, body)
  }
  const body = (await made.get(pathname)) ?? Buffer.alloc(0)
  response.writeHead(200, {
    'content-type': types[file.split('.').pop() ?? ''] ?? 'application/octet-stream',
    'content-length': body.length,
    'cache-control': 'max-age=3600',
  })
  response.end(body)
}
