import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { usePushService } from './config'
import {
  closeSplash,
  importDialog,
  importVoiceEngine,
  idle,
  importWithRetry,
  preloadAllPages,
  preloadFirstPage,
  preloadPage,
  registerPages,
  startKit,
  startPages,
  storage,
} from './kit'
import { pages, tabs } from './pages'
import './styles/tokens.css'
import './styles/layers.css'
import './styles/base.css'

/** Pages that links can open before the player has signed in. */
const guestPages = /^\/?pages\/(users|commonly\/(agreement|privacyPolicy|minors))\//

if (import.meta.env.PROD) console.log = () => {}

registerPages(pages, tabs)
preloadFirstPage()
await startKit({ usePushService })
// If nobody is signed in, the home tab redirects to the sign-in page: load that page in advance.
if (!storage.get('uid')) preloadPage('/pages/users/login/index')
const app = createApp(App).use(createPinia())
app.config.errorHandler = (error) => console.error('a component failed', error)
app.mount('#app')
await startPages(
  (url) => !!storage.get('uid') || guestPages.test(url),
  () => import('./app/shell'),
)
closeSplash()
// The first screen doesn't need the parts below: load them when the app has nothing else to do.
await idle()
void importWithRetry(() => import('./app/session')).then(({ startSession }) => startSession())
void importWithRetry(() => import('./app/notifications')).then((part) => part.askForNotifications())
void importVoiceEngine()
void importWithRetry(() => import('./kit/desktopInput')).then(({ supportDesktopInput }) =>
  supportDesktopInput(),
)
// Load these in advance, so that dialogs, icons and pages still work if the connection is lost.
void importDialog()
void document.fonts?.load('1em vant-icon').catch(() => {})
void preloadAllPages()
