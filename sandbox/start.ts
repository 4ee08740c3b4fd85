/*
 * Turns login notices on by default, starts the sandbox, then prints its address.
 */
import { startSandbox } from './server'
import { setDefaultSwitches } from './switches'

setDefaultSwitches({ loginNotices: true })

const { url } = await startSandbox({
  port: Number(process.env.PORT) || 8080,
  app: process.argv.includes('--built') ? 'built' : 'dev',
})
console.log(`Morvanti is ready: ${url}`)
