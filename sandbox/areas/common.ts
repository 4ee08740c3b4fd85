import { files, staticVersion } from '../content/catalogue'
import { version } from '../releases'
import { open, type Routes } from '../world'

export const common: Routes = {
  'sys/version': open(version),
  'sys/file': open(() => ({ data: files() })),
  'sys/resources': open(() => ({
    staticVersion,
    resourcesList: Object.entries(files()).flatMap(([folder, addresses]) =>
      addresses.map((address) => ({
        resources_addr: address,
        resources_index: `/${folder}/${address.slice(address.lastIndexOf('/') + 1)}`,
      })),
    ),
  })),
  // Usage events are welcome but of no use here.
  'sys/report': open(() => undefined),
}
