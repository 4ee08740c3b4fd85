import { $API } from '@/api'
import { appVersion, systemInfo, whileWaiting } from '@/kit'
import { isAccepted, type VersionReply } from '@/records'
import { useDialogue, useDownload, useGame } from '@/store'
import { changeRemoteAddressArray, downloadAllFiles } from '@/server/downloadFile'
import { followLink } from './followLink'
import { installPackageFrom, installPatchFrom, hasFailedTooOften, offerStore } from './install'

type UpdateKind = 'none' | 'patch' | 'major'

interface Update {
  readonly kind: UpdateKind
  readonly url: string
  readonly version: string
}

const noUpdate: Update = { kind: 'none', url: '', version: '' }

/** Returns the type of an update. Compares only the first and the last part of the versions. */
export const updateKind = (installed: string, offered: string): UpdateKind => {
  const [from, to] = [installed, offered].map((version) => version.split('.'))
  const grew = (old: string, next: string) => old !== next && Number(next) > Number(old)
  if (from[0] !== to[0]) return grew(from[0], to[0]) ? 'major' : 'none'
  return grew(from.at(-1)!, to.at(-1)!) ? 'patch' : 'none'
}

const isIos = () => systemInfo().platform === 'ios'

/** Returns the update for this phone, or `noUpdate`. Browsers load the newest build anyway. */
const findUpdate = (reply: VersionReply): Update => {
  if (systemInfo().platform === 'web') return noUpdate
  const [version = '', app, patch] = isIos()
    ? [reply.iOSVersion, reply.iOSLink, reply.iOSWgtLink]
    : [reply.androidVersion, reply.androidLink, reply.AndroidWgtLink]
  const kind = updateKind(appVersion(), version)
  if (kind === 'patch' && hasFailedTooOften(version)) return noUpdate
  const url = kind === 'major' ? app : patch
  return kind !== 'none' && url ? { kind, url, version } : noUpdate
}

const askVersion = async () => {
  try {
    const reply = await whileWaiting('检测更新...', $API.user.getVersion(), { blocks: false })
    useDialogue().setUpgradeNotice(reply.upgradeNotice ?? [])
    return isAccepted(reply) ? reply : undefined
  } catch {
    return undefined
  }
}

/**
 * Checks for a new version, but not while the player is in a room or `updateLock` is set. Resolves
 * with `noUpdate` if there is nothing to install or no reply arrives. If there is nothing to
 * install, opens the room of a link that the player has tapped.
 */
const ifUpdateApp = async (): Promise<Update> => {
  const dialogue = useDialogue()
  const download = useDownload()
  if (dialogue.updateLock || useGame().inGame) return noUpdate
  dialogue.setUpdateLock(isIos())

  const reply = await askVersion()
  if (!reply) {
    dialogue.setUpdateLock(false)
    return noUpdate
  }
  if (reply.staticVersion !== download.staticVersion) {
    download.setStaticVersion('')
    download.getDownFileArr().catch(() => {})
  }

  const update = findUpdate(reply)
  download.setIsUpdate(update.kind === 'none')
  if (update.kind === 'none') {
    dialogue.setUpdateLock(false)
    followLink()
  }
  return update
}

let updating = false

/** Checks for a new version and installs it. Resolves with false if it has found none. */
const update = async () => {
  updating = true
  try {
    const { kind, url, version } = await ifUpdateApp()
    if (kind === 'major') await (isIos() ? offerStore(url) : installPackageFrom(url, version))
    if (kind === 'patch') await installPatchFrom(url, version)
    return kind !== 'none'
  } finally {
    updating = false
    useDialogue().setShowUpdateProgress(false)
  }
}

/** Loads the server's list of files. Resolves with false if no reply arrives. */
const refreshFileTable = async () => {
  try {
    const { error, data } = await $API.myCommon.getSysFile()
    if (isAccepted({ error })) changeRemoteAddressArray(data)
    return true
  } catch {
    return false
  }
}

const retryPause = 10_000
let retry: ReturnType<typeof setTimeout> | undefined

/** Updates the app's files and the app itself. Call whenever the app is shown. */
export const updateFlow = async () => {
  clearTimeout(retry)
  if (!(await refreshFileTable())) {
    // Try again soon: most rooms have no sound without files, and the next call may be hours away.
    retry = setTimeout(() => void updateFlow(), retryPause)
    return
  }
  if (useDownload().downloading) return
  // If the app is shown during an update, don't start a second one.
  if (updating || !(await update())) await downloadAllFiles()
}
