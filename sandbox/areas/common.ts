/*
 * Serves the release version and the file list through handlers wrapped in `withoutSignIn`. The
 * resource list flattens the folders of `files()` and keeps only the last segment of each address,
 * so `a/b/c.png` in folder `x` gets the index `/x/c.png`.
 */
import { files, staticVersion } from '../content/catalogue'
import { version } from '../releases'
import { withoutSignIn, type Routes } from '../world'

export const common: Routes = {
  'sys/version': withoutSignIn(version),
  'sys/file': withoutSignIn(() => ({ data: files() })),
  'sys/resources': withoutSignIn(() => ({
    staticVersion,
    resourcesList: Object.entries(files()).flatMap(([folder, addresses]) =>
      addresses.map((address) => ({
        resources_addr: address,
        resources_index: `/${folder}/${address.slice(address.lastIndexOf('/') + 1)}`,
      })),
    ),
  })),
  // The app reports usage events, which the local servers ignore.
  'sys/report': withoutSignIn(() => undefined),
}
