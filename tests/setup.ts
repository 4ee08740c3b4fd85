import { buildApp } from './build'
import { findBrowser } from './findBrowser'

/** Vitest calls this before the browser flows, and the returned function after them. */
export const setup = () => {
  findBrowser()
  return buildApp()
}
