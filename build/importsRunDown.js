import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('../src', import.meta.url))

/** Returns a path relative to `src`; undefined if it is outside of `src`. */
const pathInSrc = (path) => {
  const place = relative(src, path).split(sep).join('/')
  return place.startsWith('../') ? undefined : place
}
const importedPath = (file, source) => {
  if (source.startsWith('@/')) return pathInSrc(resolve(src, source.slice(2)))
  return source.startsWith('.') ? pathInSrc(resolve(dirname(file), source)) : undefined
}

/** Returns the folder of the page to which a file belongs, if any. */
const pageOf = (place) => /^pages\/[^/]+\/[^/]+\//.exec(place)?.[0]

/**
 * ESLint rule: files in `src` may import from their own folder and from lower layers, but a page
 * can't import from another page. Files directly in `src` may import everything, but no file in a
 * folder may import them. `exceptions` lists further allowed imports.
 */
export const importsRunDown = (layers, exceptions) => {
  // The longest path comes first: files in `room/voice` belong to that layer, not to `room`.
  const folders = layers
    .flatMap((layer, depth) => [layer].flat().map((folder) => ({ folder, depth })))
    .sort((a, b) => b.folder.length - a.folder.length)
  const layerOf = (place) => folders.find(({ folder }) => `${place}/`.startsWith(`${folder}/`))

  const mayImport = (from, to) => {
    const [above, below] = [layerOf(from), layerOf(to)]
    const isException = ([importer, imported]) =>
      from.startsWith(importer) && to.startsWith(imported)
    if (!above || exceptions.some(isException)) return true
    if (above !== below) return !!below && above.depth < below.depth
    const page = pageOf(from)
    return !page || `${to}/`.startsWith(page)
  }

  return {
    meta: {
      messages: { up: '{{from}} must not import {{to}}: see the layers in eslint.config.js.' },
    },
    create(context) {
      const from = pathInSrc(context.filename)
      const check = (node) => {
        const source = node.source?.value ?? node.source?.quasis?.[0].value.cooked
        const to = from && source && importedPath(context.filename, source)
        if (to && !mayImport(from, to))
          context.report({ node, messageId: 'up', data: { from: dirname(from), to } })
      }
      return {
        ImportDeclaration: check,
        ImportExpression: check,
        TSImportType: check,
        ExportAllDeclaration: check,
        ExportNamedDeclaration: check,
      }
    },
  }
}
