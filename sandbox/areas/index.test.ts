// @vitest-environment node
import { expect, it } from 'vitest'
import type { request } from '../../src/server/request'
import table from '../../src/records/replies.ts?raw'
import type { Routes } from '../world'
import { routes } from '.'

const unused = ['sys/onclicklogin', 'sys/tencentsig', 'g/closegame2']

it('handles exactly the paths that the app requests', () => {
  const paths = [...table.matchAll(/^ {2}'(.+)':/gm)].map(([, path]) => path.toLowerCase())
  expect([...Object.keys(routes), ...unused].sort()).toEqual(paths.sort())
})

// The type check fails if one of these mistakes is no longer an error.
void [
  // @ts-expect-error The list of requests has no such path.
  (ask: typeof request) => ask('u/purse'),
  // @ts-expect-error The reply lacks a field.
  { 'u/wallet': () => ({ coinNum: 1 }) } satisfies Routes,
  // @ts-expect-error The app never requests this path.
  { 'u/purse': () => undefined } satisfies Routes,
]
