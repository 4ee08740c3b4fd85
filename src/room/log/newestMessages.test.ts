/*
 * Each value equals its index, so the first one kept tells how many were removed: none at 599
 * messages, 100 at 600.
 */
import { expect, it } from 'vitest'
import { newestMessages } from './newestMessages'

it('a long log keeps at least its newest 500 messages, and loses old ones 100 at a time', () => {
  const drawn = (count: number) =>
    newestMessages(Array.from({ length: count }, (_, index) => index))
  const firstAndLast = (count: number) => [drawn(count)[0], drawn(count).at(-1)]
  expect([20, 599, 600, 699, 1500].map(firstAndLast)).toEqual([
    [0, 19],
    [0, 598],
    [100, 599],
    [100, 698],
    [1000, 1499],
  ])
})
