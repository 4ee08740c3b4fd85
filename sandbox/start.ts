import { startSandbox } from './server'

const { url, control } = await startSandbox({
  port: Number(process.env.PORT) || 8080,
  app: process.argv.includes('--built') ? 'built' : 'dev',
})
console.log(`Morvanti is ready: ${url}`)
control.notices({})
