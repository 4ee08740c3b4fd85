import { Capacitor, registerPlugin } from '@capacitor/core'
import { files } from './files'
import { missing } from './files/disk'
import { fileUri } from './files/phoneDisk'

/** Puts a packed build in the running one's place. Its native half belongs to the phone shell. */
interface PatchInstaller {
  install(options: { readonly uri: string }): Promise<void>
}

const PatchInstaller = registerPlugin<PatchInstaller>('PatchInstaller')

/** Browsers get their build from the server at each start, so there is nothing left to install. */
const install = async (path: string, onPhone: (uri: string) => Promise<void>) => {
  if (!(await files.exists(path))) throw missing
  if (Capacitor.isNativePlatform()) await onPhone(await fileUri(path))
}

/**
 * Hands an Android package to the system's installer. Rejects with a code. The caller has checked
 * who signed the file.
 */
export const installPackage = (path: string) =>
  install(path, async (filePath) => {
    const { FileOpener } = await import('@capacitor-community/file-opener')
    await FileOpener.open({ filePath, contentType: 'application/vnd.android.package-archive' })
  })

/** Installs a resource patch, which works from the next start. Otherwise as `installPackage`. */
export const installPatch = (path: string) =>
  install(path, (uri) => PatchInstaller.install({ uri }))
