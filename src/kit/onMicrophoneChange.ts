import { systemInfo } from './device'

/**
 * Tells when there may be a microphone at last: it was plugged in, or the player allows it now. Listens
 * until the returned function is called.
 */
export const onMicrophoneChange = (listener: (isAllowedNow: boolean) => void) => {
  const abort = new AbortController()
  const { signal } = abort
  // Only secure pages have devices.
  navigator.mediaDevices?.addEventListener('devicechange', () => listener(false), { signal })
  const onPermissionChange = (event: Event) =>
    (event.target as PermissionStatus).state === 'granted' && listener(true)
  navigator.permissions
    ?.query({ name: 'microphone' as PermissionName })
    .then((status) => status.addEventListener('change', onPermissionChange, { signal }))
    // Some browsers don't tell.
    .catch(() => {})
  return () => abort.abort()
}

/** Whether there is one at all, also if the app may not use it. Phones have one, whatever is listed. */
export const hasMicrophone = async () => {
  if (/^(iOS|Android)/.test(systemInfo().system)) return true
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => undefined)
  return !devices || devices.some(({ kind }) => kind === 'audioinput')
}
