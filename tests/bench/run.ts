import { buildApp } from '../build'
import { startStage } from '../browser'
import { benchApp } from './app'
import { benchFirstCode } from './firstCode'
import { benchLists } from './lists'
import { benchOtherRooms, benchRoom } from './room'
import { benchStore, type Measure } from './store'

/** Prints how fast the production build is on a slow phone (4x CPU slowdown). */
const removeBuild = await buildApp()
const stage = await startStage()
const measures: Measure[] = []
try {
  for (const bench of [
    benchFirstCode,
    benchApp,
    benchLists,
    benchStore,
    benchRoom,
    benchOtherRooms,
  ])
    measures.push(...(await bench(stage)))
} finally {
  await stage.close()
  await removeBuild()
}
console.table(
  measures.map(({ name, value, limit, unit }) => ({
    measure: name,
    value: `${value.toFixed(value < 10 ? 1 : 0)} ${unit}`,
    limit: `${limit} ${unit}`,
    met: value <= limit ? 'yes' : 'NO',
  })),
)
process.exit()
