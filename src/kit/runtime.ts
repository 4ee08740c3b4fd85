import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { systemInfo } from './device'
import { toast } from './dialogs'

let link = ''

const storeLink = (text: string) => sessionStorage.setItem('link', (link = text))

/** Loads the link that opened the app. Await this before reading `launchArguments`. */
export const loadLaunchArguments = async () => {
  // Use the link that was stored in this session, if any: the system may have closed the page while
  // the player was reading an SMS code in another app.
  const storedLink = sessionStorage.getItem('link')
  link = storedLink ?? ''
  if (Capacitor.isNativePlatform()) {
    await App.addListener('appUrlOpen', ({ url }) => storeLink(url))
    // `getLaunchUrl` resolves only after any earlier `appUrlOpen` event has stored its link.
    const launch = await App.getLaunchUrl()
    // Ignore this link after a reload: phones return it again, even if it was followed.
    if (storedLink === null && !link) storeLink(launch?.url ?? '')
  } else {
    if (location.search) storeLink(location.search)
    // Remove the link from the address, so that reloading the page doesn't follow it again.
    history.replaceState(history.state, '', location.pathname + location.hash)
  }
}

/**
 * Returns the link that last opened the app or brought it back; in browsers, only its query.
 * Returns "" if there was none, or after `forgetLaunchArguments`.
 */
export const launchArguments = () => link

/** Call after following or rejecting the link. Otherwise, the app follows it after a reload. */
export const forgetLaunchArguments = () => storeLink('')

/** Reloads the app at its first page. */
export const restartApp = () => {
  // Keep `below`, which counts the history entries: `followHistory` needs it to leave the app.
  history.replaceState({ ...history.state, url: '' }, '', location.pathname)
  location.reload()
}

const closedPage = () => `<!doctype html>
<html lang="zh-CN">
  <meta charset="utf-8" />
  <meta name="viewport" content="width=device-width" />
  <title>${document.title}</title>
  <style>
    body { display: grid; gap: 24px; place-content: center; justify-items: center; height: 100vh;
      margin: 0; font: 16px system-ui; color: #9a93ad; background: #14101f }
    a { padding: 10px 28px; color: #e9e4f5; text-decoration: none; border: 1px solid #4a4360;
      border-radius: 99px }
  </style>
  <div>应用已关闭</div>
  <a href="${location.origin}${location.pathname}">重新打开</a>
</html>`

/**
 * Closes the app. On iPhones, apps can't do that, so a toast tells the player how to. Browsers open
 * a page that says that the app is closed. Leaving the app's page also ends voice connections and
 * sounds.
 */
export const quitApp = () => {
  if (systemInfo().platform === 'ios') {
    return toast('iPhone上的应用无法自行关闭，请上滑返回主屏幕', { duration: 4000 })
  }
  App.exitApp().catch(() =>
    location.replace(URL.createObjectURL(new Blob([closedPage()], { type: 'text/html' }))),
  )
}
