import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { loadEnv, type Plugin } from 'vite'

type Settings = Readonly<Record<string, string | undefined>>

const loopback = /^(?:https?|wss?):\/\/(?:localhost|127\.\d+\.\d+\.\d+|\[::1\])(?=[:/]|$)/

/** Addresses in a local network, at which a phone can reach the local servers. */
const lanAddress =
  /^(?:http|ws):\/\/(?:(?:10\.\d+|172\.(?:1[6-9]|2\d|3[01])|192\.168)\.\d+\.\d+|\[f[cd][\da-f]{2}:[\da-f:]+\])(?=[:/]|$)/

/** Returns the names of settings with an unencrypted address, except addresses of this computer. */
const unencryptedSettings = (settings: Settings) =>
  Object.entries(settings)
    .filter(([, value]) => /^(?:http|ws):\/\//.test(`${value}`) && !loopback.test(`${value}`))
    .map(([name]) => name)

const serverSettings = ['VITE_HOST', 'VITE_IM_HOST', 'VITE_WS', 'VITE_UPLOAD_GRANT']

/** Addresses of pictures that are part of the app: an operator may keep the values from `.env`. */
const shippedPictureSettings = ['VITE_SHARE_IMAGE', 'VITE_FIRST_BAG', 'VITE_OTHER_BAGS']

const isForOperator = (settings: Settings) =>
  serverSettings.some((name) => {
    const address = settings[name] ?? ''
    return /^(?:https?|wss?):/.test(address) && !loopback.test(address) && !lanAddress.test(address)
  })

/**
 * Returns the names of settings that an operator must still change: they have their value from
 * `.env`, or a loopback address. Returns [] for a build that uses the local servers.
 */
export const leftoverSettings = (settings: Settings, local: Settings) => {
  if (!isForOperator(settings)) return []
  return Object.keys(local).filter((name) => {
    const value = settings[name]
    if (!value || shippedPictureSettings.includes(name)) return false
    return value === local[name] || loopback.test(value)
  })
}

/**
 * Defines `SERVES_LOCALLY`, so that an operator's build leaves out the code that only the local
 * servers need.
 */
export const defineLocalFlag = (): Plugin => ({
  name: 'local-part',
  config(_, { mode }) {
    const isLocal = !isForOperator(loadEnv(mode, process.cwd()))
    return { define: { 'import.meta.env.SERVES_LOCALLY': JSON.stringify(isLocal) } }
  },
})

export const checkSettings = (): Plugin => ({
  name: 'check-settings',
  apply: 'build',
  configResolved({ env, logger, root }) {
    const names = leftoverSettings(env, parseEnv(readFileSync(`${root}/.env`, 'utf8')))
    if (names.length)
      throw new Error(
        `These settings still have the values for the local servers: ${names.join(', ')}. Set your own in .env.production.local; a setting may be empty.`,
      )
    if (isForOperator(env) && !env.VITE_AGORA_APP_ID)
      logger.warn('VITE_AGORA_APP_ID is empty: players of this build will not hear each other.')
    for (const name of unencryptedSettings(env)) {
      logger.warn(`${name} is an unencrypted address: others could read account keys on the way.`)
    }
  },
})
