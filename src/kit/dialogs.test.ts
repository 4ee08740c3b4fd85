import { expect, test, vi } from 'vitest'
import { modal } from './dialogs'

test('a question that nobody needs any more goes, and the next one comes', async () => {
  const frame = document.createElement('div')
  frame.id = 'frame'
  document.body.append(frame)

  const outdated = modal({ content: '网络断开', until: Promise.resolve() })
  const next = modal({ content: '是否离开' })
  expect(await outdated).toBe(false)

  await vi.waitFor(() => expect(frame.textContent).toContain('是否离开'))
  frame.querySelector<HTMLElement>('.van-dialog__confirm')!.click()
  expect(await next).toBe(true)
})
