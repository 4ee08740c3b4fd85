import { readdir, readFile } from 'node:fs/promises'
import { parseEnv } from 'node:util'
import { expect, test } from 'vitest'
import { buildApp } from './build'

/** Pictures that the app ships, and words that the code has for other reasons. */
const harmless = ['/static/', '1', 'sandbox']

test("an operator's build has nothing of the local servers", async () => {
  const local = parseEnv(await readFile('.env', 'utf8'))
  const built = process.env.APP_BUILD
  for (const name of Object.keys(local)) process.env[name] = ''
  process.env.VITE_HOST = process.env.VITE_IM_HOST = 'https://api.example'
  const remove = await buildApp()
  const folder = `${process.env.APP_BUILD}/assets`
  process.env.APP_BUILD = built
  const scripts = (await readdir(folder)).filter((file) => file.endsWith('.js'))
  const code = await Promise.all(scripts.map((file) => readFile(`${folder}/${file}`, 'utf8')))
  await remove()

  const marks = Object.values(local)
    .flatMap((value) => value?.split(',') ?? [])
    .filter((value) => value && !harmless.some((word) => value.startsWith(word)))
  const isIn = (text: string) => code.some((script) => script.includes(text))
  expect(isIn('https://api.example')).toBe(true)
  const quoted = marks.flatMap((value) => [`"${value}"`, `'${value}'`, `\`${value}\``])
  // The last is what a browser says that plays a provider's part.
  expect([...quoted, '浏览器中的演示'].filter(isIn)).toEqual([])
})
