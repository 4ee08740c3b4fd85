/*
 * Opens the festival page for two activities in turn while each draw request fails, and expects
 * the second page to send a draw of its own. The kit's page hooks are mapped to Vue's
 * `onBeforeMount`, so mounting the component is enough to run them.
 */
import { createPinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { createApp, onBeforeMount } from 'vue'
import { $API } from '@/api'
import FestivalPage from './index.vue'

/**
 * Vitest moves `vi.mock` above the imports, so an object that its factory uses must be hoisted
 * too.
 */
const page = vi.hoisted(() => ({ acitivity_id: '' }))
vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  onLoad: (hook: (query: object) => void) => onBeforeMount(() => hook({ ...page })),
  onShow: (hook: () => void) => onBeforeMount(hook),
  onUnload: () => {},
}))

it('takes no draw for one that was lost in another festival', async () => {
  const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }
  const left: Record<string, number> = { 1: 5, 2: 5 }
  const activity = vi.spyOn($API.activity, 'getNewyeartypeactivity')
  activity.mockImplementation(async ({ id }) => ({ ...ok, surplusRaffleCount: left[id] }) as never)
  vi.spyOn($API.activity, 'getNewyeartasklist').mockResolvedValue(ok)
  const raffle = vi.spyOn($API.activity, 'getNewyeartyperaffle').mockRejectedValue(undefined)

  document.body.innerHTML = '<div id="frame"></div>'
  for (const id of ['1', '2']) {
    page.acitivity_id = id
    const host = document.createElement('div')
    createApp(FestivalPage).use(createPinia()).mount(host)
    // The number 5 shows that the activity's reply has arrived; a tap before that would come too
    // early.
    await vi.waitFor(() => expect(host.querySelector('h2')!.textContent).toContain('5'))
    ;[...host.querySelectorAll('button')].find((one) => one.textContent === '立即抽奖')!.click()
    await vi.waitFor(() => expect(raffle.mock.lastCall?.[0].id).toBe(id))
    // The server books the first one late.
    left[1] = 4
  }
})
