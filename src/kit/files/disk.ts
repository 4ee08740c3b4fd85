export type Progress = (loaded: number, total: number) => void

/** Where the files under "_doc/" are kept. Paths have been resolved. */
export interface Disk {
  load(): Promise<void>
  /** Reactive: a picture that was drawn before its file arrived is drawn again. */
  address(path: string): string
  /**
   * Answers the status, or 0 where it is unknown: without an answer, and after any failure on a
   * phone. Only with 200 is there a file, and a whole one.
   */
  download(url: string, path: string, onProgress?: Progress): Promise<number>
  exists(path: string): Promise<boolean>
  list(folder: string): Promise<string[]>
  /** Removes a file, or a folder with all that it holds. */
  remove(path: string): Promise<void>
}

export interface FileFailure {
  readonly code: string
}

export const missing: FileFailure = { code: 'missing' }
