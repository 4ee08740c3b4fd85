import { createPinia } from 'pinia'
import { createApp } from 'vue'
import App from './App.vue'
import { registerPages, startKit, startPages } from './kit'
import { pages, tabs } from './pages'
import { startSession } from './utils/session'
import './styles/tokens.css'
import './styles/base.css'

if (import.meta.env.PROD) console.log = () => {}

// Some controls know only touches: a mouse plays a finger.
if (!('ontouchstart' in window)) await import('@vant/touch-emulator')

await startKit()
registerPages(pages, tabs)
const app = createApp(App).use(createPinia())
app.config.errorHandler = (error) => console.error('a component failed', error)
startSession()
app.mount('#app')
await startPages()
