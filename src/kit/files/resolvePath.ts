/** Removes all levels of percent-encoding, even from a text with invalid codes. */
const decodeFully = (text: string): string => {
  const decoded = text.replace(/%([0-9a-f]{2})/gi, (_, code) =>
    String.fromCharCode(parseInt(code, 16)),
  )
  return decoded === text ? text : decodeFully(decoded)
}

const roots = ['_doc', '/static']
const refused = ['\\', '\0', ':']

/**
 * Checks and normalises a path that comes from a server. Returns null unless the path stays in
 * "_doc/" (downloads) or "/static/" (the app's own files), however often it is decoded.
 */
export const resolvePath = (path: string): string | null => {
  const root = roots.find((folder) => path.startsWith(`${folder}/`))
  if (!root) return null
  const decoded = decodeFully(path)
  if (refused.some((mark) => decoded.includes(mark)) || decoded.split('/').includes('..'))
    return null
  const parts = path.slice(root.length + 1).split('/')
  return [root, ...parts.filter((part) => part && part !== '.')].join('/')
}
