/**
 * Don't confuse `useDownloadFile` with `useDownload`: `useDownloadFile` has the files that are
 * downloaded whenever the app is shown, on any page. The server lists them in the reply to
 * `sys/file`.
 */
import { defineStore } from 'pinia'
import { shallowRef } from 'vue'
import { fetchFile, files, localPath } from '@/kit'
import type { FileTable } from '@/records'

export interface ListedFile {
  readonly category: string
  readonly address: string
}

export const fileNameOf = (address: string) => address.slice(address.lastIndexOf('/') + 1)

/** Returns the path of a file's local copy, even if the copy doesn't exist yet. */
export const localCopyPath = ({ category, address }: ListedFile) =>
  `_doc/${category}/${fileNameOf(address)}`

export const isRemote = (address: string) => /^https?:\/\//.test(address)

const createFileNameLists = () => {
  const lists = shallowRef<Readonly<Record<string, readonly string[]>>>({})
  const of = (category: string) => lists.value[category] ?? []
  const set = (category: string, names: readonly string[]) =>
    void (lists.value = { ...lists.value, [category]: names })
  return {
    lists,
    of,
    set,
    add(category: string, name: string) {
      if (!of(category).includes(name)) set(category, [...of(category), name])
    },
    remove: (category: string, name: string) =>
      set(
        category,
        of(category).filter((other) => other !== name),
      ),
  }
}

/** Files that the server lists for download, and their state on this phone since the start. */
export const useDownloadFile = defineStore('downloadFile', () => {
  const remoteAddressArray = shallowRef<FileTable>({})
  const downloaded = createFileNameLists()
  const downloading = createFileNameLists()
  const failed = createFileNameLists()

  const listed = (category: string): readonly ListedFile[] =>
    (remoteAddressArray.value[category] ?? []).map((address) => ({ category, address }))
  const allListed = () => Object.keys(remoteAddressArray.value).flatMap(listed)

  const checkFileExists = (category: string, fileName: string) =>
    files.exists(`_doc/${category}/${fileName}`).catch(() => false)

  /** Returns the files that aren't on this phone. */
  const findMissing = async (list: readonly ListedFile[]) => {
    const present = await Promise.all(
      list.map(async ({ category, address }) => {
        const name = fileNameOf(address)
        const exists = await checkFileExists(category, name)
        if (exists) downloaded.add(category, name)
        return exists
      }),
    )
    return list.filter((_, index) => !present[index])
  }

  const download = async (file: ListedFile) => {
    const name = fileNameOf(file.address)
    failed.remove(file.category, name)
    downloading.add(file.category, name)
    const arrived = await fetchFile(file.address, localCopyPath(file))
    downloading.remove(file.category, name)
    const outcome = arrived ? downloaded : failed
    outcome.add(file.category, name)
    return arrived
  }

  const downloadCategoryFiles = async (category: string) => {
    await Promise.all((await findMissing(listed(category))).map(download))
  }

  return {
    remoteAddressArray,
    setRemoteAddressArray: (table: FileTable) => void (remoteAddressArray.value = table),
    downloadedFiles: downloaded.lists,
    downloadingFiles: downloading.lists,
    downloadFailFiles: failed.lists,
    setDownloadedFiles: downloaded.set,
    setDownloadingFiles: downloading.set,
    setDownloadFailFiles: failed.set,
    addDownloadedFile: downloaded.add,
    addDownloadingFile: downloading.add,
    addDownloadFailFile: failed.add,
    removeDownloadingFile: downloading.remove,
    checkFileDownloaded: (category: string, name: string) => downloaded.of(category).includes(name),
    getDownloadedFilesList: downloaded.of,
    getDownloadFailFilesList: failed.of,

    allListed,
    checkFileExists,
    findMissing,
    download,
    downloadCategoryFiles,
    async downloadAllFiles() {
      await Promise.all(Object.keys(remoteAddressArray.value).map(downloadCategoryFiles))
      return true
    },
    /** Returns the path of a picture's local copy, or the web address if the download fails. */
    async getLocalFilePath(address: string) {
      if (!isRemote(address)) return address
      const file = { category: 'custom', address }
      const [missing] = await findMissing([file])
      return !missing || (await download(missing)) ? localPath(localCopyPath(file)) : address
    },
  }
})
