import { App } from '@capacitor/app'
import { Capacitor } from '@capacitor/core'
import { systemInfo } from './device'
import { toast } from './dialogs'

let link = ''

const storeLink = (text: string) => sessionStorage.setItem('link', (link = text))

/** Must have ended before anything reads `launchArguments`. */
export const loadLaunchArguments = async () => {
  // A phone or browser may drop the page while the player reads his SMS code: the link outlives that.
  const storedLink = sessionStorage.getItem('link')
  link = storedLink ?? ''
  if (Capacitor.isNativePlatform()) {
    await App.addListener('appUrlOpen', ({ url }) => storeLink(url))
    // Phones answer in order: a link of which the event tells is there by now.
    const launch = await App.getLaunchUrl()
    // After a reload they name it again, also when it was followed.
    if (storedLink === null && !link) storeLink(launch?.url ?? '')
  } else {
    if (location.search) storeLink(location.search)
    // Taken out of the address, so that reloading the page does not follow the link again.
    history.replaceState(history.state, '', location.pathname + location.hash)
  }
}

/** The text of the link that opened the app or brought it back last; "" when there was none. */
export const launchArguments = () => link

/** The link was followed or is not wanted any more: it must not come back with a reload. */
export const forgetLaunchArguments = () => storeLink('')

/** Starts the app anew at its first page. */
export const restartApp = () => {
  // The entry keeps its number, by which "back" finds the way out of the app.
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
 * Ends the app, or tells the player how to: iPhones let no app end itself. A browser leaves it for
 * an empty page, which ends its calls and sounds too.
 */
export const quitApp = () => {
  if (systemInfo().platform === 'ios') {
    return toast('iPhone上的应用无法自行关闭，请上滑返回主屏幕', { duration: 4000 })
  }
  App.exitApp().catch(() =>
    location.replace(URL.createObjectURL(new Blob([closedPage()], { type: 'text/html' }))),
  )
}
