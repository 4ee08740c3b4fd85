import { dialAgora } from './agora'
import { createEngine } from './engine'
import type { Dial } from './line'
import { dialLocal } from './local'

/** Reaches nobody, until the attempt is given up. */
const dialNobody: Dial = (_, { signal }) => {
  console.error('Nobody hears anybody: the build has no application id of the voice service.')
  return new Promise((_, reject) => signal.addEventListener('abort', reject))
}

const pickDial = (appId: string, localServer?: string) => {
  if (appId) return dialAgora(appId)
  return localServer ? dialLocal(localServer) : dialNobody
}

export const makeEngine = (appId: string, localServer?: string) =>
  createEngine(pickDial(appId, localServer))
