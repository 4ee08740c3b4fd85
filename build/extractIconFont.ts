import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'postcss'

/** From the project's root: a whole path may hold what ends a style's text, and on Windows does. */
const address = '/node_modules/.cache/icons.woff2'
const file = fileURLToPath(new URL(`..${address}`, import.meta.url))

/**
 * The controls' icon font comes inside their stylesheet, for which the first picture waits. It
 * becomes a file of its own, and the address of its second source leaves.
 */
export const extractIconFont = (): Plugin => ({
  postcssPlugin: 'icon-font',
  Once(root) {
    root.walkDecls('src', (source) => {
      const data = /base64,([^)"']+)/.exec(source.value)?.[1]
      if (!data) return
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(file, Buffer.from(data, 'base64'))
      source.value = `url('${address}') format('woff2')`
    })
  },
})
