export type Query = Readonly<Record<string, string>>

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Splits at the first "?", then at "&", then at the first "="; each value is decoded once. */
export const parseUrl = (url: string): { path: string; query: Query } => {
  const mark = url.indexOf('?')
  const path = (mark < 0 ? url : url.slice(0, mark)).replace(/^\//, '')
  const query: Record<string, string> = {}
  if (mark >= 0) {
    for (const pair of url.slice(mark + 1).split('&')) {
      const equals = pair.indexOf('=')
      if (equals > 0) query[pair.slice(0, equals)] = decode(pair.slice(equals + 1))
    }
  }
  return { path, query }
}

/** A page address with its query encoded. */
export const withQuery = (path: string, query: Record<string, string | number>) =>
  Object.entries(query).reduce(
    (url, [name, value]) =>
      `${url}${url.includes('?') ? '&' : '?'}${name}=${encodeURIComponent(value)}`,
    path,
  )
