import { Capacitor } from '@capacitor/core'
import { Geolocation } from '@capacitor/geolocation'
import { PushNotifications } from '@capacitor/push-notifications'
import { getLocation } from './geolocation'

export type Permission = 'microphone' | 'camera' | 'album' | 'location' | 'notifications'
export type PermissionState = 'granted' | 'denied' | 'undetermined'
/**
 * "refused" = the app may ask again. "never" = the player can give the permission only in the
 * settings of the system or browser. "failed" = the player couldn't be asked.
 */
export type PermissionAnswer = 'granted' | 'refused' | 'never' | 'failed'

const androidNames = {
  'android.permission.RECORD_AUDIO': 'microphone',
  'android.permission.CAMERA': 'camera',
  'android.permission.READ_EXTERNAL_STORAGE': 'album',
  'android.permission.WRITE_EXTERNAL_STORAGE': 'album',
  'android.permission.ACCESS_FINE_LOCATION': 'location',
  'android.permission.POST_NOTIFICATIONS': 'notifications',
} as const satisfies Record<string, Permission>

export type PermissionOrAndroidName = Permission | keyof typeof androidNames

interface PermissionApi {
  /** Resolves with "granted", "limited", "denied" or a state like "prompt". */
  state(): Promise<string>
  /** Shows the system's dialog if necessary. Resolves with a state. May reject if refused. */
  ask(): Promise<string>
}

const query = (name: string) => async () =>
  (await navigator.permissions.query({ name: name as PermissionName })).state

/** Also used in phone apps: their web view passes the browser's request on to the system. */
const microphone: PermissionApi = {
  state: query('microphone'),
  async ask() {
    const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    stream.getTracks().forEach((track) => track.stop())
    return 'granted'
  },
}

const cameraPermission = (name: 'camera' | 'photos'): PermissionApi => {
  const state = async () => {
    const { Camera } = await import('@capacitor/camera')
    return (await Camera.checkPermissions())[name]
  }
  return {
    state,
    async ask() {
      // Android needs no permission for albums, and would never reply to a request for it.
      const current = await state()
      if (toPermissionState(current) === 'granted') return current
      const { Camera } = await import('@capacitor/camera')
      return (await Camera.requestPermissions({ permissions: [name] }))[name]
    },
  }
}

const phone: Record<Permission, PermissionApi> = {
  microphone,
  camera: cameraPermission('camera'),
  album: cameraPermission('photos'),
  location: {
    state: async () => (await Geolocation.checkPermissions()).location,
    ask: async () => (await Geolocation.requestPermissions()).location,
  },
  notifications: {
    state: async () => (await PushNotifications.checkPermissions()).receive,
    ask: async () => (await PushNotifications.requestPermissions()).receive,
  },
}

/** Browsers choose or take pictures in their own dialog, which needs no permission. */
const alwaysGranted: PermissionApi = { state: async () => 'granted', ask: async () => 'granted' }

const browser: Record<Permission, PermissionApi> = {
  microphone,
  camera: alwaysGranted,
  album: alwaysGranted,
  location: {
    state: query('geolocation'),
    ask: () =>
      getLocation().then(
        () => 'granted',
        (error: GeolocationPositionError) => {
          if (error.code === 1) return browser.location.state()
          throw error
        },
      ),
  },
  notifications: {
    state: async () => Notification.permission,
    ask: () => Notification.requestPermission(),
  },
}

const apiFor = (name: PermissionOrAndroidName) => {
  const permission = name in androidNames ? androidNames[name as keyof typeof androidNames] : name
  return (Capacitor.isNativePlatform() ? phone : browser)[permission as Permission]
}

const toPermissionState = (state: string): PermissionState => {
  if (state === 'granted' || state === 'limited') return 'granted'
  return state === 'denied' ? 'denied' : 'undetermined'
}

/** Returns the state of a permission without asking the player. */
const permissionState = async (name: PermissionOrAndroidName): Promise<PermissionState> => {
  try {
    return toPermissionState(await apiFor(name).state())
  } catch {
    return 'undetermined'
  }
}

/** Asks the player for a permission, if the system still allows that. */
export const requestPermission = async (
  name: PermissionOrAndroidName,
): Promise<PermissionAnswer> => {
  const answers = { granted: 'granted', denied: 'never', undetermined: 'refused' } as const
  try {
    return answers[toPermissionState(await apiFor(name).ask())]
  } catch (error) {
    const state = await permissionState(name)
    const refused = (error as DOMException).name === 'NotAllowedError'
    return state === 'undetermined' && !refused ? 'failed' : answers[state]
  }
}

export const notificationsEnabled = async () =>
  (await permissionState('notifications')) === 'granted'
