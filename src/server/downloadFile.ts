import { localPath } from '@/kit'
import type { FileTable } from '@/records'
import { useDialogue, useDownloadFile } from '@/store'
import { fileNameOf, isRemote, type ListedFile, localCopyPath } from '@/store/modules/downloadFile'

/** An overlay is shown if at least this many files are missing. */
const minFilesForOverlay = 10
/** Time after which the overlay is hidden, in ms. The download continues in the background. */
const maxOverlayTime = 2000

/** Puts pictures before sounds: the first pages need pictures, but sounds play only in rooms. */
const picturesFirst = (files: readonly ListedFile[]) => {
  const isSound = ({ address }: ListedFile) => /\.(mp3|wav)$/.test(address)
  return [...files.filter((file) => !isSound(file)), ...files.filter(isSound)]
}

const isFileTable = (table: unknown): table is FileTable =>
  typeof table === 'object' &&
  table !== null &&
  !Array.isArray(table) &&
  Object.values(table).every(
    (list) => Array.isArray(list) && list.every((address) => typeof address === 'string'),
  )

/** Stores the server's list of files. If the new list isn't valid, keeps the last one. */
export const changeRemoteAddressArray = (table: unknown) => {
  if (isFileTable(table)) useDownloadFile().setRemoteAddressArray(table)
}

export const checkFileExists = (category: string, fileName: string) =>
  useDownloadFile().checkFileExists(category, fileName)

/** Downloads all listed files that the phone doesn't have, behind an overlay if there are many. */
export const downloadAllFiles = async () => {
  const store = useDownloadFile()
  const dialogue = useDialogue()
  const listed = store.allListed()
  const missing = await store.findMissing(listed)
  const present = listed.length - missing.length
  let newDownloadCount = 0

  const hasOverlay = missing.length >= minFilesForOverlay
  const hideOverlay = () => hasOverlay && dialogue.setShowFileProgress(false)
  if (hasOverlay) dialogue.setShowFileProgress(true)
  const overlayTimer = setTimeout(hideOverlay, maxOverlayTime)
  await Promise.all(
    picturesFirst(missing).map(async (file) => {
      if (!(await store.download(file))) return
      newDownloadCount += 1
      const share = (present + newDownloadCount) / listed.length
      dialogue.setUpdateFileCurrent(Math.round(100 * share))
    }),
  )
  clearTimeout(overlayTimer)
  hideOverlay()

  const failCount = missing.length - newDownloadCount
  return { success: !failCount, newDownloadCount, failCount, totalFiles: listed.length }
}

/**
 * Returns the address of the local copy of a file, even if there is no copy yet. `category` is the
 * file's folder, e.g. "gift" or "svga"; "avatarFrame" means "goods". Addresses that don't begin
 * with http are returned unchanged.
 */
export const plusLocalURL = (category: string, address: string | undefined): string => {
  if (!address || !isRemote(address)) return address ?? ''
  return localPath(
    localCopyPath({ category: category === 'avatarFrame' ? 'goods' : category, address }),
  )
}

/** Returns the address of the local copy; the web address until the copy is downloaded. */
export const playableURL = (category: string, address: string): string =>
  useDownloadFile().checkFileDownloaded(category, fileNameOf(address))
    ? plusLocalURL(category, address)
    : address

/** Returns the address from which a file with a local "_doc/" path can be played now. */
export const playablePath = (path: string): string => {
  const category = path.split('/')[1]
  const listed = useDownloadFile().remoteAddressArray[category]?.find(
    (address) => localCopyPath({ category, address }) === path,
  )
  return listed ? playableURL(category, listed) : localPath(path)
}

/** Returns the address of a picture's WebP version; undefined if there is no picture. */
export const formatWebp = (address: string | undefined): string | undefined =>
  address ? `${address}?imageMogr2/format/webp` : undefined
