/*
 * Types into the mounted input, submits its form and checks what the field holds once the request
 * has been accepted, refused or lost. `handlePurchase` is a mock whose return value decides
 * between the first two: true means accepted, false refused. A lost request rejects instead, and
 * the text comes back only if the room doesn't have the line yet.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { $API } from '@/api'
import { handlePurchase } from '@/components/money/purchase'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import LineInput from './LineInput.vue'

vi.mock('@/components/money/purchase', () => ({ handlePurchase: vi.fn() }))

const accepted = { error: { errno: 200, errmsg: '', usermsg: '' } }
const field = () => document.querySelector('input')!

const write = async (text: string) => {
  field().value = text
  // Setting `value` from code fires no event, so the component learns of the text only through
  // this one.
  field().dispatchEvent(new Event('input'))
  field().form!.dispatchEvent(new Event('submit'))
  await vi.waitFor(() => expect(handlePurchase).toHaveBeenCalled())
  await nextTick()
}

beforeEach(async () => {
  setActivePinia(createPinia())
  vi.mocked(handlePurchase).mockReset()
  vi.spyOn($API.game, 'sendDanMu').mockReset().mockResolvedValue(accepted)
  vi.spyOn($API.user, 'getUserInfo').mockRejectedValue(undefined)
  const { panel } = mountPanel(LineInput, { kind: 'danmuInput' })
  await (panel as InstanceType<typeof LineInput>).changeAllShow()
})

test('an accepted line leaves the field empty', async () => {
  vi.mocked(handlePurchase).mockReturnValue(true)
  await write('你好')
  expect(field().value).toBe('')
})

test('a refused line comes back and goes out again after the payment is agreed', async () => {
  vi.mocked(handlePurchase).mockReturnValueOnce(false).mockReturnValue(true)
  await write('你好')
  expect(field().value).toBe('你好')
  // Calls the `retry` that the refused line handed over, as agreeing to pay would.
  await vi.mocked(handlePurchase).mock.calls[0][1].retry!()
  const lines = vi.mocked($API.game.sendDanMu).mock.calls.map(([{ content }]) => content)
  expect(lines).toEqual(['你好', '你好'])
  await nextTick()
  expect(field().value).toBe('')
})

test.each([
  ['stands in the room does not come back', [{ mId: 1, content: '你好' }], ''],
  ['is nowhere comes back', [], '你好'],
])('a line without an answer that %s', async (_, lines, left) => {
  vi.mocked($API.game.sendDanMu).mockImplementation(async () => {
    // The line is in the room before the request fails, so it can be found when the failure is
    // handled.
    lines.forEach((line) => useGame().pushWaitDanMuList(line as never))
    throw new Error('lost')
  })
  field().value = '你好'
  field().dispatchEvent(new Event('input'))
  field().form!.dispatchEvent(new Event('submit'))
  // A timer runs after the pending promise callbacks, so the rejection has been handled by then.
  await new Promise((resolve) => setTimeout(resolve))
  expect(field().value).toBe(left)
})
