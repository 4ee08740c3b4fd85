/*
 * Checks that version numbers rise with the version, and that writing the version into Gradle and
 * Xcode files works, also when repeated.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { version } from '../../package.json'
import { packageNumber, writeVersion } from './version'

it('gives a newer version a higher number', () => {
  // Here 1.10.0 gives 1010000 and 1.2.0 gives 1002000, although 1.10.0 comes first as text.
  const numbers = ['1.0.0', '1.0.12', '1.2.0', '1.10.0', '2.0.0'].map(packageNumber)
  // The set drops duplicates, so two versions with equal numbers would fail too.
  expect(numbers).toEqual([...new Set(numbers)].sort((a, b) => a - b))
})

const name = `"${version}"`
const number = packageNumber(version)

it.each([
  ['Gradle', 'code 1\nname "1.0-beta.2"', `code ${number}\nname ${name}`],
  [
    'Xcode',
    'code = 7;\nname = 0.9;\ncode = 7;',
    `code = ${number};\nname = ${name};\ncode = ${number};`,
  ],
])('replaces an older version in a project of %s', (_, old, expected) => {
  const folder = mkdtempSync(join(tmpdir(), 'phone-'))
  const file = join(folder, 'project')
  writeFileSync(file, old)
  for (let run = 0; run < 2; run++) writeVersion(file, 'name', 'code')
  const now = readFileSync(file, 'utf8')
  // Comes before the check, so that a failed one leaves no folder behind.
  rmSync(folder, { recursive: true })
  expect(now).toBe(expected)
})
