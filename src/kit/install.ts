import { Capacitor, registerPlugin } from '@capacitor/core'
import { files } from './files'
import { missing } from './files/disk'
import { fileUri } from './files/phoneDisk'

/** Plugin that installs a downloaded web build. The operator adds its native code. */
interface PatchInstaller {
  install(options: { readonly uri: string }): Promise<void>
}

const PatchInstaller = registerPlugin<PatchInstaller>('PatchInstaller')

/**
 * Passes the file's address to `onPhone`. Does nothing in browsers, which load the newest build at
 * each start. Rejects if the file is missing.
 */
const install = async (path: string, onPhone: (uri: string) => Promise<void>) => {
  if (!(await files.exists(path))) throw missing
  if (Capacitor.isNativePlatform()) await onPhone(await fileUri(path))
}

/**
 * Opens an Android package in the system's installer. Rejects if the file is missing or can't be
 * opened. Check the file's signature before calling this.
 */
export const installPackage = (path: string) =>
  install(path, async (filePath) => {
    const { FileOpener } = await import('@capacitor-community/file-opener')
    await FileOpener.open({ filePath, contentType: 'application/vnd.android.package-archive' })
  })

/** Installs a new web build for the next start. Check the file's signature first. */
export const installPatch = (path: string) =>
  install(path, (uri) => PatchInstaller.install({ uri }))
