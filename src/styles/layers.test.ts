/*
 * Compares the layers that `layers.css` declares with the layer names found in the text of all
 * non-test sources. A layer that is missing, unused or out of order fails the test.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, it } from 'vitest'

const layers = readFileSync('src/styles/layers.css', 'utf8')
const sources = readdirSync('src', { recursive: true, encoding: 'utf8' })
  .filter((file) => /(?<!\.test)\.(?:vue|ts|css)$/.test(file))
  .map((file) => readFileSync(`src/${file}`, 'utf8'))

it('`layers.css` contains exactly the layers that components use, from bottom to top', () => {
  const named = [...layers.matchAll(/--layer-([\w-]+): (\d+);/g)]
  const heights = named.map(([, , zIndex]) => Number(zIndex))
  // The set drops repeated heights, so they must strictly increase in file order: 1, 3, 3 would be
  // compared with 1, 3.
  expect(heights).toEqual([...new Set(heights)].sort((a, b) => a - b))
  const uses = sources
    .join('')
    .matchAll(/(?:var\(--layer-|\blayer="|\blayer: '|\blayer = ')([a-z][\w-]*)/g)
  const used = new Set(Array.from(uses, ([, name]) => name))
  // Sorted, because the order of use is irrelevant.
  expect([...used].sort()).toEqual(named.map(([, name]) => name).sort())
})
