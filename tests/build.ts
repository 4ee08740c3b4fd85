import { execFile } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { parseEnv, promisify } from 'node:util'

const run = promisify(execFile)

/** They go into the environment, which counts before the files of an operator. */
export const localSettings = () => parseEnv(readFileSync('.env', 'utf8'))

/** Builds the app as players get it, also within Vitest, in a folder of its own. */
export const buildWith = async (settings: NodeJS.Dict<string>) => {
  const folder = await mkdtemp(join(tmpdir(), 'morvanti-'))
  const options = ['--outDir', folder, '--emptyOutDir', '--logLevel', 'warn']
  const env = { ...process.env, NODE_ENV: 'production', ...settings }
  await run(process.execPath, ['node_modules/vite/bin/vite.js', 'build', ...options], { env })
  return folder
}

/** The build that the local servers then serve. */
export const buildApp = async () => {
  const folder = await buildWith(localSettings())
  process.env.APP_BUILD = folder
  return () => rm(folder, { recursive: true, force: true })
}
