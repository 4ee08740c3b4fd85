import { importWithRetry } from '../lazy'
import type { VoiceEngine } from './types'

export * from './types'

/** Loads the voice engine's code. It is separate, because the first screen doesn't need it. */
export const importVoiceEngine = () => importWithRetry(() => import('./make'))

let engine: Promise<VoiceEngine> | undefined

/** Returns the app's only voice engine. Without an `appId`, `localServer` transmits the voices. */
export const createVoiceEngine = (appId: string, localServer?: string): Promise<VoiceEngine> =>
  (engine ??= importVoiceEngine().then(({ makeEngine }) => makeEngine(appId, localServer)))
