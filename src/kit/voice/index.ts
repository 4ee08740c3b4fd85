import { importWithRetry } from '../lazy'
import type { VoiceEngine } from './types'

export * from './types'

/** Voices are for rooms: the first picture doesn't wait for them. */
export const importVoiceEngine = () => importWithRetry(() => import('./make'))

let engine: Promise<VoiceEngine> | undefined

/** The one voice engine of the app. Without an application id a local server carries the voices. */
export const createVoiceEngine = (appId: string, localServer?: string): Promise<VoiceEngine> =>
  (engine ??= importVoiceEngine().then(({ makeEngine }) => makeEngine(appId, localServer)))
