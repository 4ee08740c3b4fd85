import { build } from 'vite'
import { findBrowser } from './findBrowser'

/** The browser flows run on the production build. */
export const setup = async () => {
  findBrowser()
  await build({ logLevel: 'warn' })
}
