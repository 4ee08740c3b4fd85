/*
 * Creates a folder with an Edge executable and checks that the fixed paths lead to it when nothing
 * else can match.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from './findBrowser'

test('a browser on Windows is found although PATH does not contain it', () => {
  const folder = mkdtempSync(join(tmpdir(), 'browser-'))
  onTestFinished(() => {
    vi.unstubAllEnvs()
    rmSync(folder, { recursive: true })
  })
  const edge = join(folder, 'Microsoft/Edge/Application/msedge.exe')
  mkdirSync(dirname(edge), { recursive: true })
  writeFileSync(edge, '', { mode: 0o755 })
  // `CHROME` would win over the other sources, and Chrome in one of the other two folders would be
  // found before Edge.
  vi.stubEnv('CHROME', undefined)
  vi.stubEnv('PATH', '')
  vi.stubEnv('LOCALAPPDATA', undefined)
  vi.stubEnv('PROGRAMFILES', folder)
  vi.stubEnv('PROGRAMFILES(X86)', undefined)
  expect(findBrowser()).toBe(edge)
})
