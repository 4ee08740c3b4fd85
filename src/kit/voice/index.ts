import { dialAgora } from './agora'
import { createEngine } from './engine'
import type { Dial } from './line'
import { dialLocal } from './local'
import type { VoiceEngine } from './types'

export * from './types'

/** Reaches nobody, until the attempt is given up. */
const dialNobody: Dial = (_, { signal }) => {
  console.error('Nobody hears anybody: the build has no application id of the voice service.')
  return new Promise((_, reject) => signal.addEventListener('abort', reject))
}

const pickDial = (appId: string, localServer?: string) => {
  if (appId) return dialAgora(appId)
  return localServer ? dialLocal(localServer) : dialNobody
}

let engine: Promise<VoiceEngine> | undefined

/** The one voice engine of the app. Without an application id a local server carries the voices. */
export const createVoiceEngine = (appId: string, localServer?: string): Promise<VoiceEngine> =>
  (engine ??= Promise.resolve(createEngine(pickDial(appId, localServer))))
