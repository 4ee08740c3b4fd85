/*
 * Turns a generated iOS project into the app's own by editing its files in place. The steps run
 * one after another: Info.plist, the Swift sources, the Xcode project and finally the pictures.
 * Parts and replacements that are already there are skipped, so it can run again on the same
 * project. Most places are found by their exact text, and a missing one stops the run with an
 * error.
 */
import { insertMissingBefore, replaceUnlessDone, replaceAll } from './edit'
import { drawIos } from './pictures'
import { writePrivacy } from './privacy'
import { writeVersion } from './version'

const app = 'ios/App/App'
const project = `${app}.xcodeproj/project.pbxproj`

/**
 * iOS shows these texts when it asks for permission. Rewording one makes its whole entry count as
 * missing, so an Info.plist with the old text would get a second entry for the same key.
 */
const reasons = {
  NSMicrophoneUsageDescription: '用于游戏语言聊天',
  NSCameraUsageDescription: '用于拍照上传图片，上传头像等功能',
  NSPhotoLibraryUsageDescription: '用于上传图片',
  NSPhotoLibraryAddUsageDescription: '用于下载图片',
  NSLocationWhenInUseUsageDescription: '用于附近交友，个人位置信息等',
}

/** Other apps whose presence the app checks: iPhones only report listed ones. */
const schemes = ['weixin', 'mqq', 'alipay']

const list = (...values: string[]) =>
  `<array>${values.map((value) => `<string>${value}</string>`).join('')}</array>`

const declareAll = (allowsHttp: boolean) => {
  const info = `${app}/Info.plist`
  const allowPlain =
    '<key>NSAppTransportSecurity</key><dict><key>NSAllowsArbitraryLoads</key><true/></dict>'
  // Undoes an earlier run that allowed http. The pattern ends in a newline because
  // insertMissingBefore adds one after each part.
  if (!allowsHttp) replaceAll(info, new RegExp(`${allowPlain}\n`, 'g'), '')
  insertMissingBefore(info, '</dict>', [
    ...Object.entries(reasons).map(([key, text]) => `<key>${key}</key><string>${text}</string>`),
    `<key>LSApplicationQueriesSchemes</key>${list(...schemes)}`,
    `<key>CFBundleURLTypes</key><array><dict><key>CFBundleURLSchemes</key>${list('$(PRODUCT_BUNDLE_IDENTIFIER)')}</dict></array>`,
    // Keep playing the voices of a room while the screen is locked.
    `<key>UIBackgroundModes</key>${list('audio')}`,
    // The app uses no encryption except https.
    '<key>ITSAppUsesNonExemptEncryption</key><false/>',
    // Makes the system's own buttons and dialogs in the app Chinese.
    `<key>CFBundleLocalizations</key>${list('zh-Hans')}`,
    ...(allowsHttp ? [allowPlain] : []),
  ])
  const region = '<key>CFBundleDevelopmentRegion</key>\n\t<string>'
  // The < after "en" makes the whole value count: "en-GB" throws instead of turning into
  // "zh-Hans-GB".
  replaceUnlessDone(info, `${region}en<`, `${region}zh-Hans<`)
}

/** Swift methods that pass the result of a push registration to the app. */
const pushCallbacks = `
    func application(_ application: UIApplication, didRegisterForRemoteNotificationsWithDeviceToken deviceToken: Data) {
        NotificationCenter.default.post(name: .capacitorDidRegisterForRemoteNotifications, object: deviceToken)
    }

    func application(_ application: UIApplication, didFailToRegisterForRemoteNotificationsWithError error: Error) {
        NotificationCenter.default.post(name: .capacitorDidFailToRegisterForRemoteNotifications, object: error)
    }
`

/**
 * Replaces the message handler called "bridge" by one that drops messages from frames inside the
 * page. WebKit refuses a second handler with the same name, so the old one must be removed first.
 * If the navigation delegate can't receive messages, the app stops instead of running without this
 * filter.
 */
const guardedBridge = `/// Hands on only what the app itself says to the phone, not the web pages that it shows.
private class MainFrameMessages: NSObject, WKScriptMessageHandler {
    private let receiver: WKScriptMessageHandler

    init(for receiver: WKScriptMessageHandler) {
        self.receiver = receiver
    }

    func userContentController(_ controller: WKUserContentController, didReceive message: WKScriptMessage) {
        if message.frameInfo.isMainFrame {
            receiver.userContentController(controller, didReceive: message)
        }
    }
}

class GuardedBridgeViewController: CAPBridgeViewController {
    override func capacitorDidLoad() {
        guard let webView = webView, let receiver = webView.navigationDelegate as? WKScriptMessageHandler else {
            fatalError("The bridge has changed: web pages could call the phone.")
        }
        let messages = webView.configuration.userContentController
        messages.removeScriptMessageHandler(forName: "bridge")
        messages.add(MainFrameMessages(for: receiver), name: "bridge")
    }
}
`

export const finishIos = async (allowsHttp: boolean) => {
  declareAll(allowsHttp)
  // The last brace must be the one that closes the class, so that the methods land inside it.
  insertMissingBefore(`${app}/AppDelegate.swift`, '}', [pushCallbacks])
  const scene = `${app}/SceneDelegate.swift`
  replaceUnlessDone(scene, 'import Capacitor\n', 'import Capacitor\nimport WebKit\n')
  insertMissingBefore(scene, 'class SceneDelegate', [guardedBridge])
  replaceUnlessDone(scene, '= CAPBridgeViewController()', '= GuardedBridgeViewController()')
  // Older versions of iOS lack JavaScript and CSS features that the app uses.
  replaceAll(project, /IPHONEOS_DEPLOYMENT_TARGET = [\d.]+/g, 'IPHONEOS_DEPLOYMENT_TARGET = 16.4')
  writeVersion(project, 'MARKETING_VERSION', 'CURRENT_PROJECT_VERSION')
  writePrivacy(app, project)
  await drawIos(`${app}/Assets.xcassets`)
}
