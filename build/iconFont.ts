import { mkdirSync, writeFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import type { Plugin } from 'postcss'

const folder = fileURLToPath(new URL('../node_modules/.cache/', import.meta.url))
const file = `${folder}icons.woff2`

/**
 * The controls' icon font comes inside their stylesheet, for which the first picture waits. It
 * becomes a file of its own, and the address of its second source leaves.
 */
export const iconFont = (): Plugin => ({
  postcssPlugin: 'icon-font',
  Once(root) {
    root.walkDecls('src', (source) => {
      const data = /base64,([^)"']+)/.exec(source.value)?.[1]
      if (!data) return
      mkdirSync(folder, { recursive: true })
      writeFileSync(file, Buffer.from(data, 'base64'))
      source.value = `url('${file}') format('woff2')`
    })
  },
})
