import { expect, test, vi } from 'vitest'
import { modal, showWaiting } from './dialogs'

const frame = document.createElement('div')
frame.id = 'frame'
document.body.append(frame)

test('a question that nobody needs any more goes, and the next one comes', async () => {
  const outdated = modal({ content: '网络断开', until: Promise.resolve() })
  const next = modal({ content: '是否离开' })
  expect(await outdated).toBe(false)

  await vi.waitFor(() => expect(frame.textContent).toContain('是否离开'))
  frame.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
  expect(await next).toBe(true)
})

test('one sign tells what is waited for, and nothing can be tapped while any of it blocks', async () => {
  const isShown = ({ style }: HTMLElement) => style.display !== 'none'
  const expectSigns = (texts: readonly string[], blocks: boolean) =>
    vi.waitFor(() => {
      const signs = [...frame.querySelectorAll<HTMLElement>('.van-toast')].filter(isShown)
      expect(signs.map(({ textContent }) => textContent)).toEqual(texts)
      expect(document.body.classList.contains('van-toast--unclickable')).toBe(blocks)
    })
  const endEntering = showWaiting('正在进入房间')
  const endUpdate = showWaiting('检测更新...', { blocks: false })
  await expectSigns(['检测更新...'], true)
  endUpdate()
  await expectSigns(['正在进入房间'], true)
  endEntering()
  await expectSigns([], false)
})
