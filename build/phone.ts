/* Makes the phone shell's project: `npm run phone -- android` or `npm run phone -- ios`. */
import { execFileSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { loadEnv } from 'vite'

const platform = process.argv[2]
if (platform !== 'android' && platform !== 'ios') {
  throw new Error('Say which phones: npm run phone -- android, or: npm run phone -- ios')
}

const run = (...[command, ...args]: string[]) => execFileSync(command, args, { stdio: 'inherit' })

const settings = Object.values(loadEnv('production', '.'))
const isPlain = settings.some((address) => /^(http|ws):\/\//.test(address))

/** Puts what is missing before the last of a mark in a project's file. */
const declare = (file: string, mark: string, parts: readonly string[]) => {
  const text = readFileSync(file, 'utf8')
  const missing = parts.filter((part) => !text.includes(part))
  const place = text.lastIndexOf(mark)
  if (place < 0) throw new Error(`${file} has no ${mark}`)
  writeFileSync(
    file,
    text.slice(0, place) + missing.map((part) => `${part}\n`).join('') + text.slice(place),
  )
}

const replace = (file: string, from: string | RegExp, to: string) =>
  writeFileSync(file, readFileSync(file, 'utf8').replace(from, to))

const permissions = [
  'RECORD_AUDIO',
  'MODIFY_AUDIO_SETTINGS',
  'CAMERA',
  'READ_EXTERNAL_STORAGE',
  'WRITE_EXTERNAL_STORAGE',
  'ACCESS_COARSE_LOCATION',
  'ACCESS_FINE_LOCATION',
  'POST_NOTIFICATIONS',
  'VIBRATE',
  // for the app's own updates
  'REQUEST_INSTALL_PACKAGES',
]

/** Phones tell whether an app is there only to those who said that they would ask. */
const packages = ['com.tencent.mm', 'com.tencent.mobileqq', 'com.eg.android.AlipayGphone']
const schemes = ['weixin', 'mqq', 'alipay']

const finishAndroid = () => {
  const manifest = 'android/app/src/main/AndroidManifest.xml'
  declare(manifest, '</manifest>', [
    ...permissions.map(
      (name) => `    <uses-permission android:name="android.permission.${name}" />`,
    ),
    `    <queries>${packages.map((name) => `<package android:name="${name}" />`).join('')}</queries>`,
  ])
  const plain = ' android:usesCleartextTraffic="true"'
  replace(manifest, plain, '')
  if (!isPlain) return
  replace(manifest, '<application', `<application${plain}`)
  // The app itself comes by https, from which a web view opens nothing plain.
  const config = 'android/app/src/main/assets/capacitor.config.json'
  replace(config, /^{/, '{ "android": { "allowMixedContent": true },')
}

const reasons = {
  NSMicrophoneUsageDescription: '用于游戏语言聊天',
  NSCameraUsageDescription: '用于拍照上传图片，上传头像等功能',
  NSPhotoLibraryUsageDescription: '用于上传图片',
  NSPhotoLibraryAddUsageDescription: '用于下载图片',
  NSLocationWhenInUseUsageDescription: '用于附近交友，个人位置信息等',
}

/** The push service's answers reach the app through these. */
const pushAnswers = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

const finishIos = () => {
  const allowPlain =
    '<key>NSAppTransportSecurity</key><dict><key>NSAllowsArbitraryLoads</key><true/></dict>'
  replace('ios/App/App/Info.plist', `${allowPlain}\n`, '')
  declare('ios/App/App/Info.plist', '</dict>', [
    ...Object.entries(reasons).map(([key, text]) => `<key>${key}</key><string>${text}</string>`),
    `<key>LSApplicationQueriesSchemes</key><array>${schemes.map((name) => `<string>${name}</string>`).join('')}</array>`,
    ...(isPlain ? [allowPlain] : []),
  ])
  declare('ios/App/App/AppDelegate.swift', '}', [pushAnswers])
  // Older ones lack parts of the language: see tsconfig.json.
  const project = 'ios/App/App.xcodeproj/project.pbxproj'
  replace(project, /IPHONEOS_DEPLOYMENT_TARGET = [\d.]+/g, 'IPHONEOS_DEPLOYMENT_TARGET = 16.4')
}

run('npm', 'install', '--no-save', '@capacitor/cli@8', `@capacitor/${platform}@8`)
run('npx', 'vite', 'build')
run('npx', 'cap', existsSync(platform) ? 'sync' : 'add', platform)
if (platform === 'android') finishAndroid()
else finishIos()
console.log(`\nThe project is in ${platform}/. Open it: npx cap open ${platform}`)
