import { systemInfo } from './device'

/**
 * Calls `listener` when a microphone may have become available: with true if the player has just
 * allowed microphones, with false if the connected devices have changed. Stops when the returned
 * function is called.
 */
export const onMicrophoneAvailable = (listener: (isAllowedNow: boolean) => void) => {
  const abort = new AbortController()
  const { signal } = abort
  // `mediaDevices` is undefined on pages without HTTPS.
  navigator.mediaDevices?.addEventListener('devicechange', () => listener(false), { signal })
  const onPermissionChange = (event: Event) =>
    (event.target as PermissionStatus).state === 'granted' && listener(true)
  navigator.permissions
    ?.query({ name: 'microphone' as PermissionName })
    .then((status) => status.addEventListener('change', onPermissionChange, { signal }))
    // Some browsers don't report this permission.
    .catch(() => {})
  return () => abort.abort()
}

/**
 * Whether there is a microphone, allowed or not; true if the browser can't tell. Phones always have
 * one, whatever they list.
 */
export const hasMicrophone = async () => {
  if (/^(iOS|Android)/.test(systemInfo().system)) return true
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => undefined)
  return !devices || devices.some(({ kind }) => kind === 'audioinput')
}
