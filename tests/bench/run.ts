// Measures the production build, mostly with a 4x CPU slowdown. Fails if a limit isn't met.
import { buildApp } from '../build'
import { startStage } from '../browser'
import { benchApp } from './app'
import { benchFirstCode } from './firstCode'
import { benchLists } from './lists'
import { type Bench, startSpeedProbe } from './measure'
import { benchLongGame, roomBenches } from './room'
import { benchStore } from './store'

const groups: Readonly<Record<string, readonly Bench[]>> = {
  start: [benchFirstCode, benchApp],
  lists: [benchLists],
  store: [benchStore],
  rooms: [...Object.values(roomBenches), benchLongGame],
}
const benches = (name: string) => groups[name] ?? [roomBenches[name]]

const print = console.log
// Hide the messages of the local servers, which print each SMS code.
console.log = () => {}

const names = process.argv.slice(2)
if (!names.every((name) => Object.hasOwn({ ...groups, ...roomBenches }, name))) {
  console.error(`npm run bench -- ${Object.keys(groups).join('|')}, or no name for all`)
  console.error(`one room type: ${Object.keys(roomBenches).join('|')}`)
  process.exit(1)
}

const removeBuild = await buildApp()
const stage = await startStage()
let missed = 0
try {
  const slowness = await startSpeedProbe(stage)
  for (const bench of (names.length ? names : Object.keys(groups)).flatMap(benches))
    for await (const { name, value, limit, unit } of bench(stage)) {
      const scaled = /^m?s$/.test(unit) ? limit * (await slowness()) : limit
      const [measured, allowed] = [value, scaled].map(
        (number) => `${number.toFixed(number < 10 ? 1 : 0)} ${unit}`,
      )
      // A failed measurement is NaN, which doesn't meet any limit.
      const isMet = value <= scaled
      if (!isMet) missed++
      print(`${isMet ? 'ok' : 'NO'}  ${name.padEnd(70)}${measured.padStart(8)} of ${allowed}`)
    }
} finally {
  await stage.close()
  await removeBuild()
}
process.exit(missed ? 1 : 0)
