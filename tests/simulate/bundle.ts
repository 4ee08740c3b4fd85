import { fileURLToPath } from 'node:url'
import { build, type InlineConfig, loadConfigFromFile, type Rolldown } from 'vite'
import { localSettings } from '../build'

/** Code of the app and of the local servers. Each is the body of a function that starts it. */
export interface Programs {
  readonly app: string
  readonly servers: string
}

const here = (file: string) => fileURLToPath(new URL(file, import.meta.url))

const bundle = async (config: InlineConfig, input: string, options: InlineConfig['build']) => {
  const result = await build({
    ...config,
    configFile: false,
    // Build the app as players get it, even if Vitest has set another environment.
    define: { 'process.env.NODE_ENV': '"production"' },
    logLevel: 'error',
    build: {
      ...options,
      write: false,
      minify: false,
      target: 'esnext',
      cssCodeSplit: false,
      chunkSizeWarningLimit: Infinity,
      rolldownOptions: {
        input: here(input),
        preserveEntrySignatures: 'strict',
        output: { format: 'es', codeSplitting: false },
      },
    },
  })
  const [{ output }] = [result].flat() as Rolldown.RolldownOutput[]
  return output[0].code
}

/** Turns the names of an import or export into those of an object, e.g. `a as b` into `a: b`. */
const entries = (names: string, isExport: boolean) =>
  names.replace(/([\w$]+) as ([\w$]+)/g, isExport ? '$2: $1' : '$1: $2')

/** Replaces imports and exports, which aren't allowed in the body of a function. */
const toFunctionBody = (code: string) =>
  code
    // Remove imports without names: nothing from these modules is used.
    .replace(/^import ".*?";?$/gm, '')
    .replace(
      /^import (?:([\w$]+)|\* as ([\w$]+)|\{([^}]*)\}) from (".*?");?$/gm,
      (_, one: string, all: string, some: string, from: string) =>
        one
          ? `const ${one} = required(${from}).default;`
          : `const ${all ?? `{${entries(some, false)}}`} = required(${from});`,
    )
    .replace(/^export \{([^}]*)\};?$/gm, (_, names: string) => `return {${entries(names, true)}}`)
    .replaceAll('import.meta.', 'importMeta.')

export const bundlePrograms = async (): Promise<Programs> => {
  Object.assign(process.env, localSettings())
  const loaded = await loadConfigFromFile({ command: 'build', mode: 'production' })
  const [app, servers] = await Promise.all([
    bundle(loaded!.config, './app.ts', { modulePreload: false }),
    bundle({}, './servers.ts', { ssr: true }),
  ])
  return { app: toFunctionBody(app), servers: toFunctionBody(servers) }
}
