import { buildApp } from './build'
import { findBrowser } from './findBrowser'

/** The browser flows run on the production build. */
export const setup = () => {
  findBrowser()
  return buildApp()
}
