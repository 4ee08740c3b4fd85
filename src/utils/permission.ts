import { shallowReactive } from 'vue'
import {
  openAppSettings,
  type PermissionName,
  requestPermission,
  storage,
  type Stored,
  systemInfo,
} from '@/kit'

type Asked = PermissionName & keyof Stored

interface Permission {
  /** Android's name, under which its last answer is stored. */
  readonly name: Asked
  /** Storage flag: the reason was shown on this phone. */
  readonly once: keyof Stored & `once${string}And`
  /** Shown while the system asks for the first time. */
  readonly reason: string
  /** Place in the list of `MicrophoneTip`. */
  readonly tipType: number
  /** Elsewhere than on Android the picker itself asks and reports a refusal. */
  readonly askedByPicker?: boolean
}

export type PermissionKind = 'microphone' | 'camera' | 'album' | 'location'

const permissions: Readonly<Record<PermissionKind, Permission>> = {
  microphone: {
    name: 'android.permission.RECORD_AUDIO',
    once: 'onceMicrophoneAnd',
    reason: '游玩过程中需要请求麦克风权限，来进行发言和结束发言',
    tipType: 0,
  },
  camera: {
    name: 'android.permission.CAMERA',
    once: 'onceCameraAnd',
    reason: '在使用该功能时需要获取拍摄照片或录制视频权限，用于头像设置、发送图片等功能。',
    tipType: 1,
    askedByPicker: true,
  },
  album: {
    name: 'android.permission.READ_EXTERNAL_STORAGE',
    once: 'onceReadAnd',
    reason: '在使用该功能时会读取或写入图片到存储空间，用于头像设置、发送图片等功能。',
    tipType: 2,
    askedByPicker: true,
  },
  location: {
    name: 'android.permission.ACCESS_FINE_LOCATION',
    once: 'onceLocationAnd',
    reason: '获取地理位置后，将为您推荐附近玩家，以提供更好的社交体验。',
    tipType: 4,
  },
}

/** What `PermissionNotes` shows above every page. */
export const permissionNotes = shallowReactive({ reason: '', refused: false, tipType: 0 })

const isAndroid = () => systemInfo().platform === 'android'

/** Runs a step that makes Android ask the player, and tells him why the first time. */
export const explained = async <T>(
  kind: PermissionKind,
  step: () => Promise<T>,
  reason = permissions[kind].reason,
): Promise<T> => {
  const { once } = permissions[kind]
  if (isAndroid() && !storage.get(once)) {
    storage.set(once, true)
    permissionNotes.reason = reason
  }
  try {
    return await step()
  } finally {
    if (permissionNotes.reason === reason) permissionNotes.reason = ''
  }
}

const remembered = { granted: 'OK', refused: 'NO', never: 'EVER', failed: 'EVER' } as const

/**
 * Whether the app may go on. Android is asked once: its answer holds until the player opens the
 * settings from `explainPermission`.
 */
export const ensurePermission = async (kind: PermissionKind): Promise<boolean> => {
  const { name, askedByPicker } = permissions[kind]
  if (!isAndroid()) return askedByPicker || (await requestPermission(name)) === 'granted'
  if (!storage.get(name)) {
    const answer = await explained(kind, () => requestPermission(name))
    storage.set(name, remembered[answer])
  }
  return storage.get(name) === 'OK'
}

/** Says what a refused permission is good for and offers the way to the settings. */
export const explainPermission = (kind: PermissionKind) => {
  permissionNotes.tipType = permissions[kind].tipType
  permissionNotes.refused = true
}

/** Opens the system's settings of the app; afterwards Android is asked anew. */
export const changePermission = (name: Asked) => {
  void openAppSettings()
  if (isAndroid()) storage.remove(name)
}
