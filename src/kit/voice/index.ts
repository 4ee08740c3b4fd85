import { dialAgora } from './agora'
import { createEngine } from './engine'
import { dialLocal } from './local'
import type { VoiceEngine } from './types'

export * from './types'

let engine: Promise<VoiceEngine> | undefined

/** The one voice engine of the app; without an application id it works without the service. */
export const createVoiceEngine = (appId: string): Promise<VoiceEngine> =>
  (engine ??= Promise.resolve(createEngine(appId ? dialAgora(appId) : dialLocal)))
