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

test('the tap that puts the keyboard away leaves the card and its text', async () => {
  vi.useFakeTimers()
  const onMask = vi.fn()
  const app = createApp(() => h(PopupCard, { onMask }, () => h('input')))
  const host = document.createElement('div')
  document.body.append(host)
  app.mount(host)
  await nextTick()
  const tapOutside = async (held = 60) => {
    const cover = host.querySelector<HTMLElement>('.van-overlay')!
    cover.dispatchEvent(new PointerEvent('pointerdown'))
    await vi.advanceTimersByTimeAsync(held)
    cover.click()
  }
  for (const held of [600, 60]) {
    await vi.advanceTimersByTimeAsync(1000)
    host.querySelector('input')!.focus()
    await tapOutside(held)
    expect(document.activeElement).toBe(document.body)
  }
  // Nor does the second of two quick taps close it.
  await vi.advanceTimersByTimeAsync(200)
  await tapOutside()
  expect(onMask).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  await tapOutside()
  expect(onMask).toHaveBeenCalledOnce()
  vi.useRealTimers()
  app.unmount()
})

test('a card takes no quick taps, neither when it opens nor when it tells of something else', async () => {
  vi.useFakeTimers()
  const prize = ref('玫瑰')
  const onClick = vi.fn()
  const app = createApp(() => h(PopupCard, { about: prize.value, onClick }))
  const host = document.createElement('div')
  app.mount(host)
  await nextTick()
  const card = host.querySelector<HTMLElement>('.popup-card')!
  for (const next of ['加时卡', '']) {
    card.click()
    expect(card.matches('.tap-locked')).toBe(true)
    expect(onClick).not.toHaveBeenCalled()
    await vi.advanceTimersByTimeAsync(1000)
    expect(card.matches('.tap-locked')).toBe(false)
    prize.value = next
    await nextTick()
  }
  await vi.advanceTimersByTimeAsync(1000)
  card.click()
  expect(onClick).toHaveBeenCalledOnce()
  vi.useRealTimers()
  app.unmount()
})

test('a card has the focus once it takes taps, but never that of a field, and gives it back', async () => {
  vi.useFakeTimers()
  const show = ref(false)
  const prize = ref(0)
  const app = createApp(() =>
    h(PopupCard, { show: show.value, about: prize.value }, () => h('button')),
  )
  const host = document.createElement('div')
  document.body.append(host)
  app.mount(host)
  for (const [name, isLent] of [
    ['button', true],
    ['input', false],
  ] as const) {
    const before = document.createElement(name)
    document.body.append(before)
    before.focus()
    show.value = true
    await nextTick()
    expect(document.activeElement).toBe(before)
    await vi.advanceTimersByTimeAsync(1000)
    expect(document.activeElement!.matches('.popup-card')).toBe(isLent)
    if (isLent) {
      // The button that has fetched the last prize lets go of the focus while it waits.
      host.querySelector<HTMLElement>('.popup-card')!.blur()
      prize.value++
      await vi.advanceTimersByTimeAsync(1000)
      expect(document.activeElement!.matches('.popup-card')).toBe(true)
    }
    show.value = false
    await nextTick()
    expect(document.activeElement).toBe(before)
    before.remove()
  }

  // Who was quick with Tab keeps his place in it, until it tells of something else.
  show.value = true
  await nextTick()
  const inside = host.querySelector('button')!
  inside.focus()
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.activeElement).toBe(inside)
  prize.value++
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.activeElement!.matches('.popup-card')).toBe(true)
  vi.useRealTimers()
  app.unmount()
})
