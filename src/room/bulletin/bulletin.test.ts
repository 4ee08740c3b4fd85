/*
 * Mounts the bulletin panel for a host and checks what closes it. A case types a text, sends it,
 * and writes to the field again while the reply is still pending; only then does the test let the
 * server answer. The panel may close only if the server accepted exactly the text that the field
 * still holds.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import type { ApiReply } from '@/records'
import { pressBack } from '@/kit/pages'
import { handleTapOutside } from '@/room/frame/usePanelStack'
import { mountPanel } from '@/room/testPanel'
import Bulletin from './bulletin.vue'

vi.mock('@/kit', async (original) => ({ ...(await original<object>()), toast: () => {} }))

const error = { errno: 200, errmsg: '', usermsg: '' } as const

it.each([
  ['closes when the notice is saved', 200, '', 1],
  ['stays open if the host adds text before the reply', 200, ' and more', 0],
  ['stays open if the server refuses the text', 500, '', 0],
])('the host’s panel %s', async (_, errno, added, closings) => {
  setActivePinia(createPinia())
  vi.spyOn($API.game, 'showBulletin').mockResolvedValue({ error, bulletin: '' })
  let answer!: (reply: ApiReply) => void
  // The promise stays pending until the test calls `answer`, which leaves time to edit the text
  // between sending and reply.
  vi.spyOn($API.game, 'bulletin').mockReturnValue(new Promise((resolve) => (answer = resolve)))
  const onClose = vi.fn()
  const { page, panel, unmount } = mountPanel(Bulletin, { canEdit: true, onClose })
  ;(panel as { changeAllShow(): void }).changeAllShow()
  await nextTick()
  const field = page.querySelector('textarea')!
  const write = (text: string) => {
    field.value = text
    field.dispatchEvent(new Event('input'))
  }
  write('rules')
  await nextTick()
  // Going back or tapping outside doesn't close the panel: the host's text would be lost.
  pressBack('backbutton')
  handleTapOutside()
  expect(onClose).not.toHaveBeenCalled()
  page.querySelectorAll<HTMLElement>('footer button')[1].click()
  // With nothing added, this writes the same text again, which counts as unchanged.
  write(`rules${added}`)
  answer({ error: { ...error, errno } })
  // A timer fires after the pending promise callbacks, so the reply has been handled by then.
  await new Promise((resolve) => setTimeout(resolve))
  expect([onClose.mock.calls.length, field.value]).toEqual([closings, `rules${added}`])
  unmount()
})
