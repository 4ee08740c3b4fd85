/*
 * Checks dialogs and waiting texts by the elements that Vant renders into the frame. The tests
 * share this frame and one queue of dialogs, so a dialog left open can hold up those of later
 * tests.
 */
import { expect, test, vi } from 'vitest'
import { modal, showWaiting } from './dialogs'

/**
 * Dialogs and toasts are teleported to `#frame`, so it must exist before the first one opens.
 */
const frame = document.createElement('div')
frame.id = 'frame'
document.body.append(frame)

test('an outdated dialog closes, and the next one opens', async () => {
  // `until` has already resolved, so this dialog answers false once its code is loaded, without
  // opening. The next one waits for that answer.
  const outdated = modal({ content: '网络断开', until: Promise.resolve() })
  const next = modal({ content: '是否离开' })
  expect(await outdated).toBe(false)

  await vi.waitFor(() => expect(frame.textContent).toContain('是否离开'))
  frame.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
  expect(await next).toBe(true)
})

test('a dialog can break lines after each clause, and shows HTML as plain text', async () => {
  void modal({ content: '“<i>狼</i>，<i>狐</i>？”要离开。确定吗？', until: 'never' })
  await vi.waitFor(() => expect(frame.textContent).toContain('确定吗'))
  expect(frame.querySelector('#dialog-text')!.innerHTML).toBe(
    '“&lt;i&gt;狼&lt;/i&gt;，&lt;i&gt;狐&lt;/i&gt;？”要离开。<wbr>确定吗？',
  )
  // With 'never', no page change closes the dialog, and the next `modal` waits for its answer.
  frame.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
})

test("a quick second press of Enter doesn't confirm the dialog that the first one has opened", async () => {
  const onAnswer = vi.fn()
  void modal({ content: '移出家族' }).then(onAnswer)
  await vi.waitFor(() => expect(frame.textContent).toContain('移出家族'))
  const dialog = [...frame.querySelectorAll<HTMLElement>('.van-dialog')].at(-1)!
  // Waits for a timer, so that pending promise callbacks run before the check: an unwanted answer
  // could otherwise go unnoticed.
  const press = async () => {
    dialog.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    await new Promise((resolve) => setTimeout(resolve))
  }
  // The simulated browser has no animations: pretend that the dialog is still opening.
  dialog.getAnimations = () => [{} as Animation]
  await press()
  expect(onAnswer).not.toHaveBeenCalled()
  dialog.getAnimations = () => []
  await press()
  await vi.waitFor(() => expect(onAnswer).toHaveBeenCalledWith(true))
})

test('only the newest waiting text is shown, and taps are blocked while any of them requires it', async () => {
  // Closed indicators can stay in the frame with `display: none`, so only visible ones count.
  const isVisible = ({ style }: HTMLElement) => style.display !== 'none'
  const expectIndicators = (texts: readonly string[], blocks: boolean) =>
    vi.waitFor(() => {
      const indicators = [...frame.querySelectorAll<HTMLElement>('.van-toast')].filter(isVisible)
      expect(indicators.map(({ textContent }) => textContent)).toEqual(texts)
      expect(document.body.classList.contains('van-toast--unclickable')).toBe(blocks)
    })
  const endEntering = showWaiting('正在进入房间')
  const endUpdate = showWaiting('检测更新...', { blocks: false })
  // The newer text doesn't block taps, but the hidden older one still does.
  await expectIndicators(['检测更新...'], true)
  endUpdate()
  await expectIndicators(['正在进入房间'], true)
  endEntering()
  await expectIndicators([], false)
})
