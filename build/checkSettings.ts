import { readFileSync } from 'node:fs'
import { parseEnv } from 'node:util'
import { loadEnv, type Plugin } from 'vite'

type Settings = Readonly<Record<string, string | undefined>>

const loopback = /^(?:https?|wss?):\/\/(?:localhost|127\.\d+\.\d+\.\d+|\[::1\])(?=[:/]|$)/

/** Where a phone on the desk finds the local servers. */
const localNetwork =
  /^(?:http|ws):\/\/(?:(?:10\.\d+|172\.(?:1[6-9]|2\d|3[01])|192\.168)\.\d+\.\d+|\[f[cd][\da-f]{2}:[\da-f:]+\])(?=[:/]|$)/

/** Requests carry the account key: a build must not send them over plain http or ws. */
const unencryptedSettings = (settings: Settings) =>
  Object.entries(settings)
    .filter(([, value]) => /^(?:http|ws):\/\//.test(`${value}`) && !loopback.test(`${value}`))
    .map(([name]) => name)

const serverSettings = ['VITE_HOST', 'VITE_IM_HOST', 'VITE_WS', 'VITE_UPLOAD_GRANT']

/** Pictures that the app ships, and that are true wherever it runs. */
const shippedPictures = ['VITE_SHARE_IMAGE', 'VITE_FIRST_BAG', 'VITE_OTHER_BAGS']

const isForOperator = (settings: Settings) =>
  serverSettings.some((name) => {
    const address = settings[name] ?? ''
    return (
      /^(?:https?|wss?):/.test(address) && !loopback.test(address) && !localNetwork.test(address)
    )
  })

/**
 * What an operator's build still has of the local servers, whose settings `.env` holds. Decoration may
 * stay. A build for the local servers has nothing to mend.
 */
export const leftoverSettings = (settings: Settings, local: Settings) => {
  if (!isForOperator(settings)) return []
  return Object.keys(local).filter((name) => {
    const value = settings[name]
    if (!value || shippedPictures.includes(name)) return false
    return value === local[name] || loopback.test(value)
  })
}

/**
 * Tells the code for whom it is built, so that an operator's build leaves out what only the local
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
        `These settings are still those of the local servers: ${names.join(', ')}. Put your own into .env.production.local; an empty one is allowed.`,
      )
    if (isForOperator(env) && !env.VITE_AGORA_APP_ID)
      logger.warn('VITE_AGORA_APP_ID is empty: players of this build will not hear each other.')
    for (const name of unencryptedSettings(env)) {
      logger.warn(
        `${name} is a plain, unencrypted address: account keys would be readable on the way.`,
      )
    }
  },
})
