/**
 * Don't confuse `useDownload` with `useDownloadFile`: `useDownload` has the files that are
 * downloaded whenever the page of a storyteller room, party or card room is shown. The server lists
 * them in the reply to `sys/resources`.
 */
import { defineStore } from 'pinia'
import { $API } from '@/api'
import { fetchFile, files } from '@/kit'
import { isAccepted, type ResourceEntry, type ResourcesReply } from '@/records'
import { fields, persisted } from '../fields'

export interface ResourceFile extends ResourceEntry {
  readonly fileName: string
}

/** Files of one folder. `nameArr` and `list` have the same order. */
export interface ResourceFolder {
  readonly nameArr: readonly string[]
  readonly list: readonly ResourceFile[]
}

const isText = (value: unknown): value is string => typeof value === 'string'
const isFilled = (list: unknown): list is readonly ResourceEntry[] =>
  Array.isArray(list) && list.length > 0

const grouped = (entries: readonly ResourceEntry[]) => {
  const folders: Record<string, { nameArr: string[]; list: ResourceFile[] }> = {}
  for (const entry of entries) {
    if (!/^\/.+\/./.test(entry?.resources_index)) continue
    const slash = entry.resources_index.lastIndexOf('/')
    const fileName = entry.resources_index.slice(slash + 1)
    const folder = (folders[entry.resources_index.slice(0, slash)] ??= { nameArr: [], list: [] })
    folder.nameArr.push(fileName)
    folder.list.push({ ...entry, fileName })
  }
  return folders
}

/** Returns the file names in a folder: [] if it doesn't exist, undefined if it can't be read. */
const namesIn = (folder: string): Promise<readonly string[] | undefined> =>
  files.list(`_doc${folder}`).catch(({ code }) => (code === 'missing' ? [] : undefined))

/** Files that room pages use, and two flags for updates of the app. */
export const useDownload = defineStore('download', () => {
  const { refs, setters } = fields({
    downFileArr: null as readonly ResourceEntry[] | null,
    /** Whether an app package or patch is being downloaded. */
    downloading: false,
    failFile: [] as readonly ResourceFile[],
    needDownFileArr: [] as readonly ResourceFile[],
    canUseFileArr: [] as readonly ResourceFile[],
    /** False while an app update is pending: the home tab normally offers it instead of rooms. */
    isUpdate: true,
  })
  const staticVersion = persisted('staticVersion', isText, '')

  const append = (list: typeof refs.failFile) => (file: ResourceFile) => {
    const complete = file.resources_addr && file.resources_index && file.fileName
    if (!complete || list.value.some(({ fileName }) => fileName === file.fileName)) return
    list.value = [...list.value, file]
  }
  const pushCanUseFileArr = append(refs.canUseFileArr)
  const pushFailFile = append(refs.failFile)

  /**
   * Loads the list of files. Rejects with code 2 if there is no reply, and with code 1 if the reply
   * contains no files.
   */
  const getDownFileArr = async (): Promise<ResourcesReply> => {
    const reply = await $API.game.getDownloadData().catch(() => {
      throw { code: 2 }
    })
    const list = isAccepted(reply) && isFilled(reply.resourcesList) && reply.resourcesList
    setters.setDownFileArr(list || null)
    staticVersion.set((list && reply.staticVersion) || '')
    if (!list) throw { code: 1 }
    return reply
  }

  const getSaveFileArr = async (): Promise<Readonly<Record<string, ResourceFolder>>> => {
    const known = staticVersion.field.value && refs.downFileArr.value
    if (isFilled(known)) return grouped(known)
    return getDownFileArr().then(
      ({ resourcesList = [] }) => grouped(resourcesList),
      () => ({}),
    )
  }

  /** Finds the files that this phone lacks. Folders that can't be read are skipped. */
  const getNeedDownFileArr = async () => {
    const needed: ResourceFile[] = []
    const present: ResourceFile[] = []
    for (const [folder, { list }] of Object.entries(await getSaveFileArr())) {
      const names = await namesIn(folder)
      if (!names) continue
      for (const file of list) (names.includes(file.fileName) ? present : needed).push(file)
    }
    setters.setNeedDownFileArr(needed)
    setters.setCanUseFileArr(present)
    return needed
  }

  const isSettled = ({ resources_index }: ResourceFile) =>
    [...refs.failFile.value, ...refs.canUseFileArr.value].some(
      (file) => file.resources_index === resources_index,
    )

  /** Downloads files one by one, except those that have failed before or are on the phone. */
  const downFiles = async (list: readonly ResourceFile[] = []) => {
    for (const file of list) {
      if (isSettled(file)) continue
      const arrived = await fetchFile(file.resources_addr, `_doc${file.resources_index}`)
      if (arrived) pushCanUseFileArr(file)
      else pushFailFile(file)
    }
  }

  return {
    ...refs,
    ...setters,
    staticVersion: staticVersion.field,
    setStaticVersion: staticVersion.set,
    pushCanUseFileArr,
    pushFailFile,
    getDownFileArr,
    getSaveFileArr,
    getNeedDownFileArr,
    downFiles,
  }
})
