export type Query = Readonly<Record<string, string>>
export type Fields = Readonly<Record<string, unknown>>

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

/** "a=1&b=2"; a field without a value is left out, an object travels as JSON. */
export const encodeFields = (fields: Fields) =>
  Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : `${value}`])
    .map((pair) => pair.map(encodeURIComponent).join('='))
    .join('&')

/** An address with these fields in its query, after those that it has. */
export const withQuery = (url: string, fields: Fields = {}) => {
  const text = encodeFields(fields)
  return text ? url + (url.includes('?') ? '&' : '?') + text : url
}
