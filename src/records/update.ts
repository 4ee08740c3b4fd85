/** Addresses of the files that every phone downloads, by their folder in `_doc`. */
export type FileTable = Readonly<Record<string, readonly string[]>>

export interface FileTableReply {
  readonly data: FileTable
}

/** A file that phones download when a room page opens. */
export interface ResourceEntry {
  readonly resources_addr: string
  /** Path in the phone's download folder `_doc`: "/", a folder, "/" and the file name. */
  readonly resources_index: string
}

export interface ResourcesReply {
  readonly resourcesList: readonly ResourceEntry[]
  readonly staticVersion: string
}

/** Newest app versions. Phones compare the first number and, only if it is equal, the last one. */
export interface VersionReply {
  readonly upgradeNotice: readonly string[]
  /** If this differs from the last reply, the list of `ResourcesReply` has changed. */
  readonly staticVersion: string
  readonly androidVersion: string
  readonly androidLink: string
  readonly iOSVersion: string
  readonly iOSLink: string
  readonly AndroidWgtLink: string
  readonly iOSWgtLink: string
}
