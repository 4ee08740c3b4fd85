import { connectAgora } from './agora'
import { createEngine } from './engine'
import type { Connect } from './connection'
import { connectLocal } from './local'

/** Used without a voice service: never joins, and rejects when the attempt is aborted. */
const neverConnect: Connect = (_, { signal }) => {
  console.error("Voice chat doesn't work: the build has no application id of the voice service.")
  return new Promise((_, reject) => signal.addEventListener('abort', reject))
}

const pickConnect = (appId: string, localServer?: string) => {
  if (appId) return connectAgora(appId)
  return localServer ? connectLocal(localServer) : neverConnect
}

export const makeEngine = (appId: string, localServer?: string) =>
  createEngine(pickConnect(appId, localServer))
