/* Creates or updates the phone app's project: `npm run phone -- android` or `… -- ios`. */
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { loadEnv } from 'vite'
import { appId } from '../capacitor.config.json'
import { dependencies } from '../package.json'
import { finishAndroid } from './phone/android'
import { finishIos } from './phone/ios'

const platform = process.argv[2]
if (platform !== 'android' && platform !== 'ios') {
  throw new Error('Name the platform: npm run phone -- android, or: npm run phone -- ios')
}
if (parseInt(process.versions.node) < 22) {
  throw new Error(`The phone projects need Node.js 22 or newer, not ${process.version}`)
}

const project = {
  android: 'android/app/build.gradle',
  ios: 'ios/App/App.xcodeproj/project.pbxproj',
}[platform]
// Project files write the id with or without quotes. Also compare the character after the id,
// because a longer id may begin with the same text.
const names = [`"${appId}"`, ` ${appId};`]
const isForAppId = (text: string) => names.some((name) => text.includes(name))
if (existsSync(project) && !isForAppId(readFileSync(project, 'utf8'))) {
  throw new Error(
    `The project in ${platform}/ was made for another appId than ${appId}. Save what you added to it, delete the folder, and run this again.`,
  )
}

// `execSync` runs commands in a shell. Without a shell, Windows doesn't find npm and npx.
const run = (command: string) => execSync(command, { stdio: 'inherit' })

const settings = Object.values(loadEnv('production', '.'))
const allowsHttp = settings.some((address) => /^(http|ws):\/\//.test(address))

// List the packages of both platforms: npm removes unlisted ones of earlier runs.
const shells = ['cli', 'android', 'ios'].map(
  (part) => `@capacitor/${part}@${dependencies['@capacitor/core']}`,
)
run(`npm install --no-save ${shells.join(' ')}`)
run('npx vite build')
run(`npx cap ${existsSync(platform) ? 'sync' : 'add'} ${platform}`)
await (platform === 'android' ? finishAndroid : finishIos)(allowsHttp)
console.log(`\nThe project is in ${platform}/. Open it: npx cap open ${platform}`)
