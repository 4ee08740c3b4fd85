import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import type { Plugin } from 'vite'

type Settings = Readonly<Record<string, string | undefined>>

const loopback = /^(?:https?|wss?):\/\/(?:localhost|127\.\d+\.\d+\.\d+|\[::1\])(?=[:/]|$)/

/** Requests carry the account key: a build must not send them over plain http or ws. */
const plainAddresses = (settings: Settings) =>
  Object.entries(settings)
    .filter(([, value]) => /^(?:http|ws):\/\//.test(`${value}`) && !loopback.test(`${value}`))
    .map(([name]) => name)

const servers = ['VITE_HOST', 'VITE_IM_HOST', 'VITE_WS', 'VITE_UPLOAD_GRANT']

/**
 * What an operator's build still has of the local servers, whose settings `.env` holds. Pictures that
 * the app ships may stay. A build for the local servers has nothing to mend.
 */
export const leftovers = (settings: Settings, local: Settings) => {
  const isOperators = (address = '') => /^(?:https|wss):/.test(address) && !loopback.test(address)
  if (!servers.some((name) => isOperators(settings[name]))) return []
  return Object.keys(local).filter((name) => {
    const value = settings[name] ?? ''
    const isShipped = !value || value.startsWith('/static/')
    return !isShipped && (value === local[name] || loopback.test(value))
  })
}

export const checkSettings = (): Plugin => ({
  name: 'check-settings',
  apply: 'build',
  configResolved({ env, logger, root }) {
    const names = leftovers(env, parseEnv(readFileSync(`${root}/.env`, 'utf8')))
    if (names.length)
      throw new Error(
        `These settings are still those of the local servers: ${names.join(', ')}. Put your own into .env.production.local; an empty one is allowed.`,
      )
    for (const name of plainAddresses(env)) {
      logger.warn(
        `${name} is a plain, unencrypted address: account keys would be readable on the way.`,
      )
    }
  },
})
