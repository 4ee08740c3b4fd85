import { execFile } from 'node:child_process'
import { cp, mkdtemp, readdir, readFile, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { expect, onTestFinished, test } from 'vitest'
import { buildWith, localSettings } from './build'

const remove = (folder: string) => rm(folder, { recursive: true, force: true })

const scriptsOf = async (build: string) => {
  const files = await readdir(`${build}/assets`)
  const scripts = files.filter((file) => file.endsWith('.js'))
  const code = await Promise.all(scripts.map((file) => readFile(`${build}/assets/${file}`, 'utf8')))
  return code.join('\n')
}

const local = localSettings()
const operators = {
  ...Object.fromEntries(Object.keys(local).map((name) => [name, ''])),
  VITE_HOST: 'https://api.example',
  VITE_IM_HOST: 'https://api.example',
}

/** Beginnings of local settings that also occur in other code, so every build contains them. */
const harmlessBeginnings = ['/static/', '1', 'sandbox']

test("an operator's build contains no settings of the local servers", async () => {
  const build = await buildWith(operators)
  onTestFinished(() => remove(build))
  const code = await scriptsOf(build)

  const localValues = Object.values(local)
    .flatMap((value) => value?.split(',') ?? [])
    .filter((value) => value && !harmlessBeginnings.some((word) => value.startsWith(word)))
  expect(code.includes(operators.VITE_HOST)).toBe(true)
  const quoted = localValues.flatMap((value) => [`"${value}"`, `'${value}'`, `\`${value}\``])
  // The last text belongs to the simulated sign-in and payment services.
  expect([...quoted, '浏览器中的演示'].filter((text) => code.includes(text))).toEqual([])
})

/** Script that makes the builds of `npm run bench` and `npm run simulate`. */
const buildAll = `
  import { buildApp } from './tests/build.ts'
  import { bundlePrograms } from './tests/simulate/bundle.ts'
  await buildApp()
  const { app } = await bundlePrograms()
  process.stdout.write(JSON.stringify({ folder: process.env.APP_BUILD, app }))`

test("benchmarks and simulated games never use an operator's servers", async () => {
  const project = await mkdtemp(join(tmpdir(), "operator's 项目-"))
  onTestFinished(() => remove(project))
  const leftOut = /^(?:node_modules|dist|android|ios|\.git|.*\.local)$/
  for (const name of await readdir('.'))
    if (!leftOut.test(name)) await cp(name, join(project, name), { recursive: true })
  // On Windows, all users may create a junction, but not other links.
  await symlink(join(process.cwd(), 'node_modules'), join(project, 'node_modules'), 'junction')
  const lines = Object.entries(operators).map((setting) => setting.join('='))
  await writeFile(join(project, '.env.production.local'), lines.join('\n'))

  // Don't pass on the environment of Vitest: its settings would override the operator's file.
  const env = { PATH: process.env.PATH, HOME: process.env.HOME }
  const { stdout } = await promisify(execFile)(
    process.execPath,
    ['node_modules/tsx/dist/cli.mjs', '--input-type=module', '--eval', buildAll],
    { cwd: project, env, maxBuffer: Infinity },
  )
  const { folder, app } = JSON.parse(stdout) as { folder: string; app: string }
  onTestFinished(() => remove(folder))
  // The build must contain the icon font, even if the path of the project has unusual characters.
  const icons = (await readdir(`${folder}/assets`)).filter((file) => file.endsWith('.woff2'))
  expect(icons).toHaveLength(1)
  for (const code of [await scriptsOf(folder), app])
    expect([operators.VITE_HOST, `${local.VITE_SIG}`].map((text) => code.includes(text))).toEqual([
      false,
      true,
    ])
})
