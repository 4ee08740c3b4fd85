/*
 * Writes a privacy manifest into the iOS app and registers it in the Xcode project, which needs
 * four linked entries there. The manifest is overwritten on each run, while the project entries
 * are added only where they are missing.
 */
import { writeFileSync } from 'node:fs'
import { replaceUnlessDone } from './edit'

/** iPhone APIs that Capacitor's plugins use, with the reason codes from the plugins' READMEs. */
const apiUseReasons = {
  // @capacitor/filesystem
  NSPrivacyAccessedAPICategoryFileTimestamp: 'C617.1',
  // @capacitor/preferences
  NSPrivacyAccessedAPICategoryUserDefaults: 'CA92.1',
}

const entry = ([category, reason]: readonly string[]) => `    <dict>
      <key>NSPrivacyAccessedAPIType</key><string>${category}</string>
      <key>NSPrivacyAccessedAPITypeReasons</key><array><string>${reason}</string></array>
    </dict>`

const manifest = `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>NSPrivacyTracking</key><false/>
  <key>NSPrivacyAccessedAPITypes</key>
  <array>
${Object.entries(apiUseReasons).map(entry).join('\n')}
  </array>
</dict>
</plist>
`

/**
 * The two ids link the entries: the build file points to the file reference by its id. They must
 * stay constant, or a second run wouldn't recognise its own lines.
 */
const file = '4D4F52560000000000000001 /* PrivacyInfo.xcprivacy */'
const resource = '4D4F52560000000000000002 /* PrivacyInfo.xcprivacy in Resources */'

/** Writes the privacy manifest that the App Store requires, and adds it to the Xcode project. */
export const writePrivacy = (app: string, project: string) => {
  writeFileSync(`${app}/PrivacyInfo.xcprivacy`, manifest)
  const after = (mark: string, line: string) => replaceUnlessDone(project, mark, `${mark}${line}\n`)
  after(
    '/* Begin PBXBuildFile section */\n',
    `\t\t${resource} = {isa = PBXBuildFile; fileRef = ${file}; };`,
  )
  after(
    '/* Begin PBXFileReference section */\n',
    `\t\t${file} = {isa = PBXFileReference; lastKnownFileType = text.xml; path = PrivacyInfo.xcprivacy; sourceTree = "<group>"; };`,
  )
  // The comma picks the item in the group's list of files, not the definition of Info.plist, where
  // an equals sign follows.
  after('/* Info.plist */,\n', `\t\t\t\t${file},`)
  after('/* Assets.xcassets in Resources */,\n', `\t\t\t\t${resource},`)
}
