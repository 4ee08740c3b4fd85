export type Query = Readonly<Record<string, string>>
export type Fields = Readonly<Record<string, unknown>>

const decode = (text: string) => {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Splits a URL into its path, without the first "/", and its query. Each value is decoded once. */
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

/** Returns e.g. "a=1&b=2". Leaves out undefined and null fields, and writes objects as JSON. */
export const encodeFields = (fields: Fields) =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : `${value}`])
    .map((pair) => pair.map(encodeURIComponent).join('='))
    .join('&')

/** Adds fields to the query of a URL. */
export const withQuery = (url: string, fields: Fields = {}) => {
  const text = encodeFields(fields)
  return text ? url + (url.includes('?') ? '&' : '?') + text : url
}
