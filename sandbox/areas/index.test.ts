// @vitest-environment node
import { expect, it } from 'vitest'
import type { request } from '../../src/server/request'
import table from '../../src/records/replies.ts?raw'
import type { Routes } from '../world'
import { routes } from '.'

const unused = ['sys/onclicklogin', 'sys/tencentsig', 'g/closegame2']

it('answers all that the app asks for, and nothing else', () => {
  const paths = [...table.matchAll(/^ {2}'(.+)':/gm)].map(([, path]) => path.toLowerCase())
  expect([...Object.keys(routes), ...unused].sort()).toEqual(paths.sort())
})

// The type check sees to it that these are mistakes.
void [
  // @ts-expect-error The table has no such path.
  (ask: typeof request) => ask('u/purse'),
  // @ts-expect-error The reply lacks a field.
  { 'u/wallet': () => ({ coinNum: 1 }) } satisfies Routes,
  // @ts-expect-error Nobody asks for it.
  { 'u/purse': () => undefined } satisfies Routes,
]
