import { execFileSync } from 'node:child_process'
import { accessSync, constants } from 'node:fs'
import { delimiter, join } from 'node:path'

const names = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable', 'chrome']

const onPath = (name: string) =>
  (process.env.PATH ?? '')
    .split(delimiter)
    .map((folder) => join(folder, name))
    .find((file) => {
      try {
        accessSync(file, constants.X_OK)
        return true
      } catch {
        return false
      }
    })

const installed = () => process.env.CHROME ?? names.map(onPath).find(Boolean)

/** The machine's Chromium or Chrome; Debian's is installed when there is none and we may. */
export const findBrowser = (): string => {
  const found = installed()
  if (found) return found
  if (process.getuid?.() === 0 && onPath('apt-get')) {
    console.log('No Chromium found: installing the package "chromium".')
    execFileSync('apt-get', ['update', '-q'], { stdio: 'ignore' })
    execFileSync('apt-get', ['install', '-yq', 'chromium', 'fonts-noto-cjk'], { stdio: 'ignore' })
  }
  const now = installed()
  if (!now) throw new Error('Install Chromium or Chrome (or name it in CHROME) to run the tests.')
  return now
}
