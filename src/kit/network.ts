import { Capacitor } from '@capacitor/core'
import { Network, type ConnectionStatus } from '@capacitor/network'

export type NetworkType = 'none' | 'wifi' | '2g' | '3g' | '4g' | '5g' | 'unknown'

export interface NetworkState {
  readonly isConnected: boolean
  readonly networkType: NetworkType
}

/** Chromium's estimate of the line, by the mobile generation that it resembles. */
const effectiveType = () => {
  const { connection } = navigator as { connection?: { effectiveType?: string } }
  return connection?.effectiveType?.replace('slow-', '') as '2g' | '3g' | '4g' | undefined
}

/** Whether a web address answers, whatever it says. */
export const isReachable = async (url: string) => {
  const abort = new AbortController()
  const request = fetch(url, { mode: 'no-cors', signal: abort.signal })
  const hasReply = await request.then(
    () => true,
    () => false,
  )
  abort.abort()
  return hasReply
}

/** A computer without a network calls itself offline, but still reaches a server of its own. */
const reachesServer = () =>
  !Capacitor.isNativePlatform() &&
  fetch(location.origin, { method: 'HEAD', cache: 'no-store' }).then(
    () => true,
    () => false,
  )

const typeOf = async ({ connected, connectionType }: ConnectionStatus): Promise<NetworkType> => {
  if (!connected) return (await reachesServer()) ? 'unknown' : 'none'
  return connectionType === 'cellular' ? (effectiveType() ?? 'unknown') : connectionType
}

// A browser loads the plugin when it is first asked, which fails without a network.
const unreachable = (): ConnectionStatus => ({ connected: false, connectionType: 'none' })

export const networkType = async () => typeOf(await Network.getStatus().catch(unreachable))

/** Tells of each change until the returned function is called. */
export const onNetworkChange = (listener: (state: NetworkState) => void) => {
  let changes = 0
  const handle = Network.addListener('networkStatusChange', async (status) => {
    const own = ++changes
    const type = await typeOf(status)
    // The line may be back before a lost one was made sure of.
    if (own === changes) listener({ isConnected: type !== 'none', networkType: type })
  })
  return () => void handle.then(({ remove }) => remove())
}
