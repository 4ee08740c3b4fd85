import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'postcss'

/** Path from the project's folder: an absolute path may contain quotes, which break the CSS. */
const address = '/node_modules/.cache/icons.woff2'
const file = fileURLToPath(new URL(`..${address}`, import.meta.url))

/**
 * Moves the icon font from Vant's stylesheet into a file, so that the first page doesn't wait for
 * it. Also removes the font's second source, which is on another server.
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
