/** Remote addresses of the files that every phone keeps, by their folder under "_doc/". */
export type FileTable = Readonly<Record<string, readonly string[]>>

export interface FileTableReply {
  readonly data: FileTable
}

/** One file that the room pages fetch. */
export interface ResourceEntry {
  readonly resources_addr: string
  /** path under the private document folder: "/", a folder, "/" and the file name */
  readonly resources_index: string
}

export interface ResourcesReply {
  readonly resourcesList: readonly ResourceEntry[]
  readonly staticVersion: string
}

/** The app offers a version only when the first or else the last of its numbers has grown. */
export interface VersionReply {
  readonly upgradeNotice: readonly string[]
  /** Another value than last time: the resource list has changed. */
  readonly staticVersion: string
  readonly androidVersion: string
  readonly androidLink: string
  readonly iOSVersion: string
  readonly iOSLink: string
  readonly AndroidWgtLink: string
  readonly iOSWgtLink: string
}
