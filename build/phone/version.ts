import { version } from '../../package.json'
import { replaceAll } from './edit'

/** Returns a version as a number, e.g. 1002003 for 1.2.3. App stores require it to increase. */
export const packageNumber = (name: string) =>
  name
    .split('.')
    .slice(0, 3)
    .reduce((number, part) => number * 1000 + parseInt(part), 0)

/** Replaces the version and its number in a project file by those of the app. */
export const writeVersion = (file: string, nameField: string, numberField: string) => {
  const field = (name: string) => new RegExp(`(?<=\\b${name} (?:= )?)(?:"[^"]*"|[\\d.]+)`, 'g')
  replaceAll(file, field(nameField), `"${version}"`)
  replaceAll(file, field(numberField), `${packageNumber(version)}`)
}
