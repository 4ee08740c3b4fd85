import { Capacitor } from '@capacitor/core'
import { Network, type ConnectionStatus } from '@capacitor/network'

export type NetworkType = 'none' | 'wifi' | '2g' | '3g' | '4g' | '5g' | 'unknown'

export interface NetworkState {
  readonly isConnected: boolean
  readonly networkType: NetworkType
}

/** Returns Chromium's estimate of the connection, e.g. "3g"; undefined in other browsers. */
const effectiveType = () => {
  const { connection } = navigator as { connection?: { effectiveType?: string } }
  return connection?.effectiveType?.replace('slow-', '') as '2g' | '3g' | '4g' | undefined
}

/** Whether a server replies at this address, with any status. */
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

/** Whether a browser reaches the app's server, even offline: both may run on the same computer. */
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

// Status if the plugin fails, e.g. because an offline browser couldn't load the plugin's code.
const unreachable = (): ConnectionStatus => ({ connected: false, connectionType: 'none' })

export const networkType = async () => typeOf(await Network.getStatus().catch(unreachable))

/** Calls `listener` when the network has changed, until the returned function is called. */
export const onNetworkChange = (listener: (state: NetworkState) => void) => {
  let changes = 0
  const handle = Network.addListener('networkStatusChange', async (status) => {
    const own = ++changes
    const type = await typeOf(status)
    // Ignore this result if the network has changed again during the check.
    if (own === changes) listener({ isConnected: type !== 'none', networkType: type })
  })
  return () => void handle.then(({ remove }) => remove())
}
