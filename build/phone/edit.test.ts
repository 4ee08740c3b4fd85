/*
 * Runs both edits twice on a small plist and compares the whole text, then checks that a missing
 * mark throws.
 */
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, it } from 'vitest'
import { insertMissingBefore, replaceUnlessDone } from './edit'

it('changes a project file only once, and throws if the file lacks the expected text', () => {
  const folder = mkdtempSync(join(tmpdir(), 'phone-'))
  const file = join(folder, 'Info.plist')
  writeFileSync(file, '<dict>\n<region>en</region>\n<mine/>\n</dict>')
  for (let run = 0; run < 2; run++) {
    insertMissingBefore(file, '</dict>', ['<audio/>', '<mine/>'])
    // In a plain replacement string, $& would stand for the matched text. Here it has to reach the
    // file unchanged.
    replaceUnlessDone(file, '<region>en', '<region>zh$&')
  }
  expect(readFileSync(file, 'utf8')).toBe(
    '<dict>\n<region>zh$&</region>\n<mine/>\n<audio/>\n</dict>',
  )
  expect(() => insertMissingBefore(file, '</plist>', ['<audio/>'])).toThrow('has no </plist>')
  expect(() => replaceUnlessDone(file, '<scheme>', '<link>')).toThrow('has no <scheme>')
  rmSync(folder, { recursive: true })
})
