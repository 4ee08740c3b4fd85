/*
 * Mounts PopupCard with small contents and checks when it closes, when it accepts taps and where
 * the focus goes. Most tests use fake timers, because the card reacts differently for a short time
 * after it opens or changes. They advance the clock by 1000 ms to get past that time, and restore
 * the real timers at the end.
 */
import { expect, test, vi } from 'vitest'
import { createApp, h, nextTick, ref } from 'vue'
import PopupCard from './PopupCard.vue'

test('a card closes if its content fails to render, but not if only a tap handler fails', async () => {
  const prize = ref<{ name: string } | undefined>({ name: '玫瑰' })
  const fail = () => {
    throw new Error('a failing tap')
  }
  // This is a component of its own inside the card, so its errors pass through the card on their
  // way up to the app's handler.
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

  // Now `prize.value!.name` throws while the content is rendered again.
  prize.value = undefined
  await nextTick()
  await vi.waitFor(() => expect(cover().style.display).toBe('none'))
  // One call comes from the failing tap, the other from the failing render.
  expect(app.config.errorHandler).toHaveBeenCalledTimes(2)
})

test("a tap outside that closes the keyboard doesn't close the card", async () => {
  vi.useFakeTimers()
  const onMask = vi.fn()
  const app = createApp(() => h(PopupCard, { onMask }, () => h('input')))
  const host = document.createElement('div')
  document.body.append(host)
  app.mount(host)
  await nextTick()
  // Presses outside the card, waits `held` ms and then clicks, so a test can imitate both long and
  // short taps.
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
    // Dispatched events don't move the focus by themselves, so the input has lost it through the
    // card's own handling.
    expect(document.activeElement).toBe(document.body)
  }
  // The second of two quick taps doesn't close the card either.
  await vi.advanceTimersByTimeAsync(200)
  await tapOutside()
  expect(onMask).not.toHaveBeenCalled()
  // After this pause the tap is neither a quick second one nor one that closes the keyboard, so it
  // has to reach `onMask`.
  await vi.advanceTimersByTimeAsync(1000)
  await tapOutside()
  expect(onMask).toHaveBeenCalledOnce()
  vi.useRealTimers()
  app.unmount()
})

test('a card ignores quick taps after it opens and after its subject changes', async () => {
  vi.useFakeTimers()
  const prize = ref('玫瑰')
  const onClick = vi.fn()
  const app = createApp(() => h(PopupCard, { about: prize.value, onClick }))
  const host = document.createElement('div')
  app.mount(host)
  await nextTick()
  const card = host.querySelector<HTMLElement>('.popup-card')!
  // The first round taps just after the card opened, the second just after its subject changed to
  // 加时卡. Both taps must be ignored until the lock ends.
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

test('a card takes the focus when it accepts taps, except from a text field, and returns it on closing', async () => {
  vi.useFakeTimers()
  const show = ref(false)
  const prize = ref(0)
  const app = createApp(() =>
    h(PopupCard, { show: show.value, about: prize.value }, () => h('button')),
  )
  const host = document.createElement('div')
  // Elements outside the document can't take the focus, so the host has to be attached here.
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
    // The card is open but doesn't accept taps yet, so the focus hasn't moved.
    expect(document.activeElement).toBe(before)
    await vi.advanceTimersByTimeAsync(1000)
    // `isLent` tells whether the card may borrow the focus: it takes it from a button, but leaves
    // it in a text field.
    expect(document.activeElement!.matches('.popup-card')).toBe(isLent)
    if (isLent) {
      // A button loses the focus while its request is pending. The card takes the focus again for
      // the next prize.
      host.querySelector<HTMLElement>('.popup-card')!.blur()
      prize.value++
      await vi.advanceTimersByTimeAsync(1000)
      expect(document.activeElement!.matches('.popup-card')).toBe(true)
    }
    show.value = false
    await nextTick()
    // The button gets the focus back, whereas the input has kept it all along.
    expect(document.activeElement).toBe(before)
    before.remove()
  }

  // The player presses Tab before the card takes the focus. Then the selected button keeps the
  // focus until the subject of the card changes.
  show.value = true
  await nextTick()
  const inside = host.querySelector('button')!
  inside.focus()
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.activeElement).toBe(inside)
  // A new subject makes the card take the focus even from a button inside it.
  prize.value++
  await vi.advanceTimersByTimeAsync(1000)
  expect(document.activeElement!.matches('.popup-card')).toBe(true)
  vi.useRealTimers()
  app.unmount()
})
