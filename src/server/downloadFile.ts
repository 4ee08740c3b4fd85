import { localPath } from '@/kit'
import type { FileTable } from '@/records'
import { useDialogue, useDownloadFile } from '@/store'
import { fileNameOf, isRemote, type ListedFile, localCopyPath } from '@/store/modules/downloadFile'

/** With fewer files to fetch nobody has to wait. */
const worthMask = 10
/** Nobody waits longer than this: the other files come while the player goes on. */
const maskTime = 2000

/** Pictures are seen on the first pages; sounds play only in a room. */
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

/** Takes the server's table of files; anything else leaves the present one in its place. */
export const changeRemoteAddressArray = (table: unknown) => {
  if (isFileTable(table)) useDownloadFile().setRemoteAddressArray(table)
}

export const checkFileExists = (category: string, fileName: string) =>
  useDownloadFile().checkFileExists(category, fileName)

/** Fetches every listed file that this phone lacks, behind the mask when there are many. */
export const downloadAllFiles = async () => {
  const store = useDownloadFile()
  const dialogue = useDialogue()
  const listed = store.allListed()
  const missing = await store.findMissing(listed)
  const present = listed.length - missing.length
  let newDownloadCount = 0

  const masked = missing.length >= worthMask
  const uncover = () => masked && dialogue.setShowFileProgress(false)
  if (masked) dialogue.setShowFileProgress(true)
  const maskTimer = setTimeout(uncover, maskTime)
  await Promise.all(
    picturesFirst(missing).map(async (file) => {
      if (!(await store.download(file))) return
      newDownloadCount += 1
      const share = (present + newDownloadCount) / listed.length
      dialogue.setUpdateFileCurrent(Math.round(100 * share))
    }),
  )
  clearTimeout(maskTimer)
  uncover()

  const failCount = missing.length - newDownloadCount
  return { success: !failCount, newDownloadCount, failCount, totalFiles: listed.length }
}

/**
 * The address of the local copy of a web address in a category ("gift", "goods", "medal", "svga");
 * any other address comes back as it is.
 */
export const plusLocalURL = (category: string, address: string | undefined): string => {
  if (!address || !isRemote(address)) return address ?? ''
  return localPath(
    localCopyPath({ category: category === 'avatarFrame' ? 'goods' : category, address }),
  )
}

/** The same for what plays at once: the web address until there is a copy. */
export const playableURL = (category: string, address: string): string =>
  useDownloadFile().checkFileDownloaded(category, fileNameOf(address))
    ? plusLocalURL(category, address)
    : address

/** Where a "_doc/" file of the server's table plays from. */
export const playablePath = (path: string): string => {
  const category = path.split('/')[1]
  const listed = useDownloadFile().remoteAddressArray[category]?.find(
    (address) => localCopyPath({ category, address }) === path,
  )
  return listed ? playableURL(category, listed) : localPath(path)
}

/** The object storage's WebP rendition of a picture; no address for an empty one. */
export const formatWebp = (address: string | undefined): string | undefined =>
  address ? `${address}?imageMogr2/format/webp` : undefined
