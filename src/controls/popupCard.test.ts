import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import PopupCard from './PopupCard.vue'

test('a pop-up goes when its content breaks, and stays when only a tap fails', async () => {
  const prize = ref<{ name: string } | undefined>({ name: '玫瑰' })
  const fail = () => {
    throw new Error('a failing tap')
  }
  const Content = () => h('button', { onClick: fail }, prize.value!.name)
  const app = createApp(() => h(PopupCard, null, () => h(Content)))
  app.config.errorHandler = vi.fn()
  const host = document.createElement('div')
  document.body.append(host)
  app.mount(host)
  await nextTick()
  const cover = () => host.querySelector<HTMLElement>('.van-overlay')!

  host.querySelector('button')!.click()
  await nextTick()
  expect(cover().style.display).not.toBe('none')

  prize.value = undefined
  await nextTick()
  await vi.waitFor(() => expect(cover().style.display).toBe('none'))
  expect(app.config.errorHandler).toHaveBeenCalledTimes(2)
})
