/*
 * Mounts WebPage with a reachability check that fails once and then succeeds, and retries by the
 * button.
 */
import { expect, test, vi } from 'vitest'
import { createApp } from 'vue'
import WebPage from './WebPage.vue'

/**
 * Vitest moves `vi.mock` above the imports, so the function that it uses has to be hoisted too.
 */
const isReachable = vi.hoisted(() => vi.fn())
vi.mock('@/kit', async (original) => ({ ...(await original<object>()), isReachable }))

test("the player can retry a web page that couldn't be reached", async () => {
  isReachable.mockResolvedValueOnce(false).mockResolvedValue(true)
  const host = document.createElement('div')
  const app = createApp(WebPage, { src: 'https://operator.example/rules' })
  app.mount(host)
  await vi.waitFor(() => expect(host.textContent).toContain('连接不上服务器'))
  expect(host.querySelector('iframe')).toBeNull()

  host.querySelector('button')!.click()
  await vi.waitFor(() => expect(host.querySelector('iframe:not(.unseen)')).toBeTruthy())
  app.unmount()
})
