import { copyFileSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { night } from '../../art/palette'
import shell from '../../capacitor.config.json'
import { insertMissingBefore, replaceUnlessDone, replaceAll } from './edit'
import { drawAndroid } from './pictures'
import { writeVersion } from './version'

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
  // For installing the app's own updates.
  'REQUEST_INSTALL_PACKAGES',
]

/** Other apps whose presence the app checks: Android only reports listed ones. */
const packages = ['com.tencent.mm', 'com.tencent.mobileqq', 'com.eg.android.AlipayGphone']

const main = 'android/app/src/main'
const manifest = `${main}/AndroidManifest.xml`

const linkFilter = `            <intent-filter>
                <action android:name="android.intent.action.VIEW" />
                <category android:name="android.intent.category.DEFAULT" />
                <category android:name="android.intent.category.BROWSABLE" />
                <data android:scheme="@string/custom_url_scheme" />
            </intent-filter>`

const codeToFixTextZoom = `extends BridgeActivity {

    @Override
    protected void load() {
        super.load();
        // The system's font size would enlarge every text, but not the box around it.
        bridge.getWebView().getSettings().setTextZoom(100);
    }
`

/**
 * Java code that ignores the link of an earlier start: Android passes that link again when the
 * player opens the app from the list of recent apps, or when Android restores the app.
 */
const codeToIgnoreOldLink = `
    @Override
    protected void onCreate(android.os.Bundle state) {
        // Who comes back has tapped on no link, but the system names that of an earlier start again.
        int fromHistory = android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY;
        if (state != null || (getIntent().getFlags() & fromHistory) != 0) getIntent().setData(null);
        super.onCreate(state);
    }`

const declareAll = (allowsHttp: boolean) => {
  insertMissingBefore(manifest, '        </activity>', [linkFilter])
  insertMissingBefore(manifest, '</manifest>', [
    ...permissions.map(
      (name) => `    <uses-permission android:name="android.permission.${name}" />`,
    ),
    `    <queries>${packages.map((name) => `<package android:name="${name}" />`).join('')}</queries>`,
  ])
  // A backup would copy the account key to the player's cloud storage.
  replaceUnlessDone(manifest, 'android:allowBackup="true"', 'android:allowBackup="false"')
  const plain = ' android:usesCleartextTraffic="true"'
  if (allowsHttp) replaceUnlessDone(manifest, '<application', `<application${plain}`)
  else replaceAll(manifest, new RegExp(plain, 'g'), '')
}

/** Changes files that the phone app reads at its start. Needed each time: Capacitor resets them. */
const configure = (allowsHttp: boolean) => {
  const page = 'outdated.html'
  copyFileSync(join(import.meta.dirname, page), `${main}/assets/public/${page}`)
  const file = `${main}/assets/capacitor.config.json`
  const config: typeof shell = JSON.parse(readFileSync(file, 'utf8'))
  const settings = {
    ...config,
    // The app's pages use https, so the web view blocks plain http unless this is set.
    android: { ...config.android, allowMixedContent: allowsHttp },
    server: { errorPath: page },
  }
  writeFileSync(file, JSON.stringify(settings, null, 2))
}

/** Draws icons and start picture. Sets the colours of start screen and older phones' status bar. */
const drawIconsAndSetColours = async () => {
  const styles = `${main}/res/values/styles.xml`
  const item = (name: string, value: string) => `<item name="${name}">${value}</item>`
  const noBackground = item('android:background', '@null')
  replaceUnlessDone(
    styles,
    noBackground,
    `${noBackground}${item('android:windowBackground', night.deep)}`,
  )
  replaceUnlessDone(
    styles,
    item('android:background', '@drawable/splash'),
    item('windowSplashScreenBackground', night.deep) +
      item('windowSplashScreenAnimatedIcon', '@drawable/splash'),
  )
  replaceUnlessDone(`${main}/res/values/ic_launcher_background.xml`, '#FFFFFF', night.plum)
  await drawAndroid(`${main}/res`)
}

export const finishAndroid = async (allowsHttp: boolean) => {
  declareAll(allowsHttp)
  configure(allowsHttp)
  const activity = `${main}/java/${shell.appId.replaceAll('.', '/')}/MainActivity.java`
  replaceUnlessDone(activity, 'extends BridgeActivity {', codeToFixTextZoom)
  insertMissingBefore(activity, '}', [codeToIgnoreOldLink])
  writeVersion('android/app/build.gradle', 'versionName', 'versionCode')
  await drawIconsAndSetColours()
}
