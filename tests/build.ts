import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { build } from 'vite'

/** Builds the app for production in a folder of its own, which the local servers then serve. */
export const buildApp = async () => {
  const folder = await mkdtemp(join(tmpdir(), 'morvanti-'))
  process.env.APP_BUILD = folder
  await build({ logLevel: 'warn', build: { outDir: folder, emptyOutDir: true } })
  return () => rm(folder, { recursive: true, force: true })
}
