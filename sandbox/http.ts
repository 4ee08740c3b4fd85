/*
 * Reads request bodies up to a size limit, and finishes responses with either JSON or a small
 * styled page in Chinese.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'
import { Refusal } from './world'

export async function readBody(request: IncomingMessage, limit = 1_000_000): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request as AsyncIterable<Buffer>) {
    // Counts bytes before keeping the chunk, so no more than `limit` bytes are ever collected. A
    // body of exactly `limit` bytes still passes.
    size += chunk.length
    if (size > limit) throw new Refusal(413, '内容过大')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

/**
 * Leaves the status code alone, so one that was set earlier on the response remains.
 */
export function sendJson(response: ServerResponse, body: object): void {
  response.setHeader('content-type', 'application/json; charset=utf-8')
  response.end(JSON.stringify(body))
}

export function sendPage(response: ServerResponse, title: string, body: string): void {
  response.setHeader('content-type', 'text/html; charset=utf-8')
  response.end(`<!doctype html>
<html lang="zh-CN">
<meta charset="utf-8">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${title}</title>
<style>
  body { max-width: 40rem; margin: auto; padding: 1.5rem; font: 1rem/1.7 system-ui, sans-serif; color: #2b2340 }
  h1 { font-size: 1.4rem }
  li { margin: 0.8rem 0 }
  small { color: #776f8a }
  button { padding: 0.6rem 2rem; font: inherit; font-weight: 600; color: #fff; background: #6a4bd8; border: 0; border-radius: 2rem }
</style>
<h1>${title}</h1>
${body}`)
}
