import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

const isExecutable = (file: string) => {
  try {
    accessSync(file, constants.X_OK)
    return true
  } catch {
    return false
  }
}

const onPath = (name: string) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find(isExecutable)

/** Returns the usual paths of browsers on Windows and Macs, where `PATH` doesn't contain them. */
const fixedPaths = () => {
  const { LOCALAPPDATA, PROGRAMFILES, 'PROGRAMFILES(X86)': older } = process.env
  const folders = [LOCALAPPDATA, PROGRAMFILES, older].filter((folder) => folder !== undefined)
  return [
    ...folders.map((folder) => join(folder, 'Google/Chrome/Application/chrome.exe')),
    ...folders.map((folder) => join(folder, 'Microsoft/Edge/Application/msedge.exe')),
    ...['Google Chrome', 'Chromium', 'Microsoft Edge'].map(
      (name) => `/Applications/${name}.app/Contents/MacOS/${name}`,
    ),
  ]
}

const installed = () =>
  process.env.CHROME ?? names.map(onPath).find(Boolean) ?? fixedPaths().find(isExecutable)

/**
 * Returns the path of an installed browser. If there is none, it installs Debian's Chromium, which
 * needs root rights, or throws an error.
 */
export const findBrowser = (): string => {
  const found = installed()
  if (found) return found
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log('No Chromium found: installing the package "chromium".')
    execFileSync('apt-get', ['update', '-q'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-yq', 'chromium', 'fonts-noto-cjk'], { stdio: 'ignore' })
  }
  const now = installed()
  if (!now)
    throw new Error(
      'To run all tests, install Chromium or Chrome, or set CHROME to the path of a browser. Unit tests need none: npm test -- --project unit',
    )
  return now
}
