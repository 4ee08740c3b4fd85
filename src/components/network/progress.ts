interface Downloads {
  readonly showUpdateProgress: boolean
  readonly updateProgressTotal: number
  readonly updateProgressCurrent: number
  readonly showFileProgress: boolean
  readonly updateFileCurrent: number
}

/**
 * Returns the progress of the running downloads, e.g. "37%". If both an update of the app and other
 * files are loading, returns the mean of both.
 */
export const progressText = (downloads: Downloads): string => {
  const { updateProgressTotal: total, updateProgressCurrent: loaded } = downloads
  const ofPackage = total > 0 ? (loaded / total) * 100 : 0
  const ofFiles = downloads.updateFileCurrent
  if (!downloads.showUpdateProgress) return `${downloads.showFileProgress ? ofFiles : 0}%`
  if (!downloads.showFileProgress) return `${ofPackage.toFixed(2)}%`
  const mean = (ofPackage + (ofFiles || 0)) / 2
  return `${Math.min(100, Math.max(0, mean)).toFixed(2)}%`
}
