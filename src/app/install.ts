import {
  type FileFailure,
  fetchFile,
  files,
  installPackage,
  installPatch,
  modal,
  openAddress,
  quitApp,
  restartApp,
  storage,
  systemInfo,
  toast,
} from '@/kit'
import { useDialogue, useDownload } from '@/store'
import { downloadAllFiles } from '@/server/downloadFile'
import { isSafeSource, isSigned } from '@/server/signature'
import { untilOutOfGame } from './untilOutOfGame'

const packageFolder = '_doc/package/'
const patchFolder = '_doc/update/'

const showProgress = (loaded: number, total: number) => {
  const dialogue = useDialogue()
  dialogue.setUpdateProgressCurrent(loaded)
  dialogue.setUpdateProgressTotal(total)
}

/**
 * Downloads a package or patch. Resolves with its path; "" if that fails. An overlay is shown until
 * `hideOverlay` is called. The path is random, so that nothing can replace the file after its
 * signature was checked: the server's file list can make the app overwrite files at known paths.
 */
const fetchUpdate = async (url: string, folder: string, ending: string): Promise<string> => {
  const download = useDownload()
  const path = folder + crypto.randomUUID() + ending
  download.setDownloading(true)
  useDialogue().setShowUpdateProgress(true)
  try {
    if (!isSafeSource(url)) return ''
    // Delete the files of an earlier try, during which the app may have ended.
    await files.remove(folder).catch(() => {})
    return (await fetchFile(url, path, showProgress)) ? path : ''
  } finally {
    download.setDownloading(false)
  }
}

/** Hides the overlay once the player isn't in a room. Call before a message or a restart. */
const hideOverlay = async () => {
  await untilOutOfGame()
  useDialogue().setShowUpdateProgress(false)
  showProgress(0, 0)
}

/**
 * Ends the app after a failed update. An iPhone app can't end itself: it restarts instead, and
 * tries the update again.
 */
const giveUp = async (text: string) => {
  await hideOverlay()
  if (systemInfo().platform === 'ios') {
    const content = `${text}更新完成后才能继续游戏。`
    await modal({ content, confirmText: '重试', showCancel: false, until: 'never' })
    useDialogue().setUpdateLock(false)
    return restartApp()
  }
  toast(text)
  setTimeout(() => {
    useDialogue().setUpdateLock(false)
    quitApp()
  }, 1500)
}

const notSigned: FileFailure = { code: 'signature' }

/** Downloads a new package and hands it to the system's installer. */
export const installPackageFrom = async (url: string, version: string) => {
  const path = await fetchUpdate(url, packageFolder, '.apk')
  if (!path) return giveUp('下载安装包失败！')
  try {
    if (!(await isSigned(url, path, version))) throw notSigned
    await hideOverlay()
    await installPackage(path)
    useDialogue().setUpdateLock(false)
  } catch (error) {
    console.warn('the package was not installed:', error)
    await giveUp('安装失败！')
  }
}

/** Opens the app store for an update. If the player declines, first explains why it is needed. */
export const offerStore = async (url: string) => {
  const dialogue = useDialogue()
  await untilOutOfGame()
  dialogue.setShowFileProgress(false)
  if (!(await modal({ content: '当前版本过低，是否前往应用商店更新？', until: 'never' }))) {
    const content = '当前版本已无法进入房间，更新后即可继续游戏。'
    await modal({ content, confirmText: '前往更新', showCancel: false, until: 'never' })
  }
  if (!(await openAddress(url))) dialogue.setUpdateLock(false)
}

const failedInstalls = (version: string) => {
  const tries = storage.get('patchTries')
  return tries && tries.version === version ? tries.times : 0
}

const today = () => new Date().toDateString()

/**
 * Number of today's failed downloads of this patch. Each day starts at 0, as the connection may be
 * better.
 */
const failedDownloadsToday = (version: string) => {
  const losses = storage.get('patchLosses')
  return losses && losses.version === version && losses.day === today() ? losses.times : 0
}

/** Whether a patch has failed three times. Skip it then: each failure ends or restarts the app. */
export const hasFailedTooOften = (version: string) =>
  failedInstalls(version) + failedDownloadsToday(version) >= 3

/**
 * Downloads the files that the patch may need, and then the patch. Counts the download as failed
 * from the start until it is complete, so that it also counts if the player closes the app.
 */
const fetchPatch = async (url: string, version: string) => {
  storage.set('patchLosses', { version, day: today(), times: failedDownloadsToday(version) + 1 })
  useDialogue().setShowUpdateProgress(true)
  await downloadAllFiles()
  const path = await fetchUpdate(url, patchFolder, '.wgt')
  if (path) storage.remove('patchLosses')
  return path
}

/** Installs the patch, deletes its file, and returns a message about the result. */
const installAndClean = async (path: string, version: string, isValid: boolean) => {
  storage.set('patchTries', { version, times: failedInstalls(version) + 1 })
  try {
    if (!isValid) throw notSigned
    await installPatch(path)
  } catch (error) {
    await files
      .remove(patchFolder)
      .catch((reason) => console.warn('the patch file could not be deleted:', reason))
    return `安装失败[${(error as FileFailure).code}]：`
  }
  return files.remove(patchFolder).then(
    () => '应用资源更新完成！',
    ({ code }: FileFailure) => (code === 'missing' ? '更新失败！' : '应用资源更新失败！'),
  )
}

/** Downloads and installs the resource patch to this version and restarts the app. */
export const installPatchFrom = async (url: string, version: string) => {
  const path = await fetchPatch(url, version)
  if (!path) return giveUp('下载失败！')
  // Check the signature before waiting until the player has left the room: during that time, the
  // server may replace the signature.
  const isValid = await isSigned(url, path, version)
  // Don't replace files while the player is in a room.
  await untilOutOfGame()
  const content = await installAndClean(path, version, isValid)
  await hideOverlay()
  await modal({ content, showCancel: false, until: 'never' })
  useDialogue().setUpdateLock(false)
  restartApp()
}
