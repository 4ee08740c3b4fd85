import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { usePushService } from './config'
import {
  closeSplash,
  fetchQuestion,
  fetchVoice,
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

/** Links to all other pages lead nowhere before somebody has signed in. */
const guestPages = /^\/?pages\/(users|commonly\/(agreement|privacyPolicy|minors))\//

if (import.meta.env.PROD) console.log = () => {}

registerPages(pages, tabs)
preloadFirstPage()
await startKit({ usePushService })
// The home tab sends whoever is signed out there.
if (!storage.get('uid')) preloadPage('/pages/users/login/index')
const app = createApp(App).use(createPinia())
app.config.errorHandler = (error) => console.error('a component failed', error)
app.mount('#app')
await startPages(
  (url) => !!storage.get('uid') || guestPages.test(url),
  () => import('./app/shell'),
)
closeSplash()
// What the first picture doesn't need comes after it.
await idle()
void importWithRetry(() => import('./app/session')).then(({ startSession }) => startSession())
void importWithRetry(() => import('./app/notifications')).then((part) => part.askForNotifications())
void fetchVoice()
void importWithRetry(() => import('./kit/desktopInput')).then(({ followDesktopInput }) =>
  followDesktopInput(),
)
// These have to be there when the line breaks.
void fetchQuestion()
void document.fonts?.load('1em vant-icon').catch(() => {})
void preloadAllPages()
