import { shallowReactive } from 'vue'
import {
  openAppSettings,
  type PermissionOrAndroidName,
  requestPermission,
  storage,
  type Stored,
  systemInfo,
} from '@/kit'

type Asked = PermissionOrAndroidName & keyof Stored

interface Permission {
  /** Android's name of the permission. The player's choice is stored under the same name. */
  readonly name: Asked
  /** Stored flag: whether the reason was shown on this phone. */
  readonly reasonShownKey: keyof Stored & `once${string}And`
  /** Shown while Android asks the player for the first time. */
  readonly reason: string
  /** Index in the list of notes in `MicrophoneTip`. */
  readonly tipType: number
  /** Whether the picture picker asks for the permission itself, on all systems except Android. */
  readonly askedByPicker?: boolean
}

export type PermissionKind = 'microphone' | 'camera' | 'album' | 'location'

const permissions: Readonly<Record<PermissionKind, Permission>> = {
  microphone: {
    name: 'android.permission.RECORD_AUDIO',
    reasonShownKey: 'onceMicrophoneAnd',
    reason: '游玩过程中需要请求麦克风权限，来进行发言和结束发言',
    tipType: 0,
  },
  camera: {
    name: 'android.permission.CAMERA',
    reasonShownKey: 'onceCameraAnd',
    reason: '在使用该功能时需要获取拍摄照片或录制视频权限，用于头像设置、发送图片等功能。',
    tipType: 1,
    askedByPicker: true,
  },
  album: {
    name: 'android.permission.READ_EXTERNAL_STORAGE',
    reasonShownKey: 'onceReadAnd',
    reason: '在使用该功能时会读取或写入图片到存储空间，用于头像设置、发送图片等功能。',
    tipType: 2,
    askedByPicker: true,
  },
  location: {
    name: 'android.permission.ACCESS_FINE_LOCATION',
    reasonShownKey: 'onceLocationAnd',
    reason: '获取地理位置后，将为您推荐附近玩家，以提供更好的社交体验。',
    tipType: 4,
  },
}

/** Notes about permissions, which `PermissionNotes` shows above every page. */
export const permissionNotes = shallowReactive({ reason: '', refused: false, tipType: 0 })

const isAndroid = () => systemInfo().platform === 'android'

/** Runs a step that may ask for a permission. The first time on Android, shows the reason. */
export const withReason = async <T>(
  kind: PermissionKind,
  step: () => Promise<T>,
  reason = permissions[kind].reason,
): Promise<T> => {
  const { reasonShownKey } = permissions[kind]
  if (isAndroid() && !storage.get(reasonShownKey)) {
    storage.set(reasonShownKey, true)
    permissionNotes.reason = reason
  }
  try {
    return await step()
  } finally {
    if (permissionNotes.reason === reason) permissionNotes.reason = ''
  }
}

const storedAnswers = { granted: 'OK', refused: 'NO', never: 'EVER', failed: 'EVER' } as const

/**
 * Resolves with whether the app has a permission, and asks the player if necessary. Android's reply
 * is stored, and holds until `changePermission` is called. On other systems, permissions with
 * `askedByPicker` count as given.
 */
export const ensurePermission = async (kind: PermissionKind): Promise<boolean> => {
  const { name, askedByPicker } = permissions[kind]
  if (!isAndroid()) return askedByPicker || (await requestPermission(name)) === 'granted'
  if (!storage.get(name)) {
    const answer = await withReason(kind, () => requestPermission(name))
    storage.set(name, storedAnswers[answer])
  }
  return storage.get(name) === 'OK'
}

/** Shows why the refused permission is needed, and offers to open the settings. */
export const explainPermission = (kind: PermissionKind) => {
  permissionNotes.tipType = permissions[kind].tipType
  permissionNotes.refused = true
}

/** Opens the system's settings. On Android, the app then asks for the permission again. */
export const changePermission = (name: Asked) => {
  void openAppSettings()
  if (isAndroid()) storage.remove(name)
}
