export type Progress = (loaded: number, total: number) => void

/** Storage for files under "_doc/". Paths must have been checked by `resolvePath`. */
export interface Disk {
  load(): Promise<void>
  /** Returns a file's address. Reactive: a picture appears when its file has been downloaded. */
  address(path: string): string
  /**
   * Resolves with the HTTP status; on phones, with 0 after any failure. Browsers reject if the
   * connection fails. The file is saved only if the status is 200 and the download is complete.
   */
  download(url: string, path: string, onProgress?: Progress): Promise<number>
  exists(path: string): Promise<boolean>
  list(folder: string): Promise<string[]>
  /** Removes a file, or a folder with everything in it. */
  remove(path: string): Promise<void>
}

export interface FileFailure {
  readonly code: string
}

export const missing: FileFailure = { code: 'missing' }
