import type { Plugin } from 'vite'

const loopback = /^(?:http|ws):\/\/(?:localhost|127\.\d+\.\d+\.\d+|\[::1\])(?=[:/]|$)/

/** Requests carry the account key: a build must not send them over plain http or ws. */
const plainAddresses = (settings: Record<string, string>): string[] =>
  Object.entries(settings)
    .filter(([, value]) => /^(?:http|ws):\/\//.test(value) && !loopback.test(value))
    .map(([name]) => name)

export const warnOfPlainAddresses = (): Plugin => ({
  name: 'warn-of-plain-addresses',
  apply: 'build',
  configResolved({ env, logger }) {
    for (const name of plainAddresses(env)) {
      logger.warn(
        `${name} is a plain, unencrypted address: account keys would be readable on the way.`,
      )
    }
  },
})
