/** Completes an address that starts with "/": it is on the host that serves the app. */
export const absolute = (address: string, scheme = location.protocol) =>
  address.startsWith('/') ? `${scheme}//${location.host}${address}` : address

const env = import.meta.env

/** Removes slashes at the end, because the paths that are added begin with one. */
export const withoutSlash = (address: string) => address.replace(/\/+$/, '')

export const $config = {
  host: withoutSlash(absolute(env.VITE_HOST)),
  imHost: withoutSlash(absolute(env.VITE_IM_HOST)),
  ws: absolute(env.VITE_WS, location.protocol === 'https:' ? 'wss:' : 'ws:'),
  imgUrl: '/static/static1/',
} as const
