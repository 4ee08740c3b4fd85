import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseEnv, promisify } from 'node:util'

const run = promisify(execFile)

/**
 * Returns the settings in `.env`, which are for the local servers. Pass the settings to a build as
 * environment variables, which override an operator's files, such as `.env.production.local`.
 */
export const localSettings = () => parseEnv(readFileSync('.env', 'utf8'))

/** Builds the app for production, even within Vitest, and returns the new folder with the build. */
export const buildWith = async (settings: NodeJS.Dict<string>) => {
  const folder = await mkdtemp(join(tmpdir(), 'morvanti-'))
  const options = ['--outDir', folder, '--emptyOutDir', '--logLevel', 'warn']
  const env = { ...process.env, NODE_ENV: 'production', ...settings }
  await run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options], { env })
  return folder
}

/** Builds the app for local servers that start later. Returns a function that deletes it. */
export const buildApp = async () => {
  const folder = await buildWith(localSettings())
  process.env.APP_BUILD = folder
  return () => rm(folder, { recursive: true, force: true })
}
