import { dirname, relative, resolve, sep } from 'node:path'
import { fileURLToPath } from 'node:url'

const src = fileURLToPath(new URL('../src', import.meta.url))

/** Where a file stands or an import leads, from `src` on; nothing outside of it. */
const inSource = (path) => {
  const place = relative(src, path).split(sep).join('/')
  return place.startsWith('../') ? undefined : place
}
const target = (file, source) => {
  if (source.startsWith('@/')) return inSource(resolve(src, source.slice(2)))
  return source.startsWith('.') ? inSource(resolve(dirname(file), source)) : undefined
}

/** The folder of one page, for a file that stands in it. */
const pageOf = (place) => /^pages\/[^/]+\/[^/]+\//.exec(place)?.[0]

/**
 * A rule for ESLint that keeps each folder of `src` from importing what stands above it, and a page
 * from importing another one. Files right in `src` may import everything, and nobody imports them.
 */
export const importsRunDown = (floors, exceptions) => {
  const folders = floors.flatMap((floor, depth) =>
    [floor].flat().map((folder) => ({ folder, depth })),
  )
  const floorOf = (place) => folders.find(({ folder }) => `${place}/`.startsWith(`${folder}/`))

  const mayImport = (from, to) => {
    const [above, below] = [floorOf(from), floorOf(to)]
    if (!above || exceptions.some(([who, what]) => from.startsWith(who) && to.startsWith(what)))
      return true
    if (above !== below) return !!below && above.depth < below.depth
    const page = pageOf(from)
    return !page || `${to}/`.startsWith(page)
  }

  return {
    meta: {
      messages: { up: '{{from}} must not import {{to}}: see the floors in eslint.config.js.' },
    },
    create(context) {
      const from = inSource(context.filename)
      const check = (node) => {
        const source = node.source?.value ?? node.source?.quasis?.[0].value.cooked
        const to = from && source && target(context.filename, source)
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
