import { importWithRetry } from '../lazy'
import type { VoiceEngine } from './types'

export * from './types'

/** Loaded separately: the first screen needs no voices, only rooms do. */
export const importVoiceEngine = () => importWithRetry(() => import('./make'))

let engine: Promise<VoiceEngine> | undefined

/** Returns the app's only voice engine. Without an `appId`, a local server transmits the voices. */
export const createVoiceEngine = (appId: string, localServer?: string): Promise<VoiceEngine> =>
  (engine ??= importVoiceEngine().then(({ makeEngine }) => makeEngine(appId, localServer)))
