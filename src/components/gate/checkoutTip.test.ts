/*
 * Checks the two ways to end the question about leaving a hung room: the confirm button, with an
 * accepted and a refused reply, and the back key. The server call is mocked, and the room comes
 * from a store that is new for each test.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { $API } from '@/api'
import { pressBack } from '@/kit/pages'
import { useGame } from '@/store'
import CheckoutTip from './CheckoutTip.vue'

// The app is mounted outside the document, but the dialog is looked up in it. The new body also
// drops the dialog of the test before.
beforeEach(() => {
  document.body.innerHTML = '<div id="frame"></div>'
  setActivePinia(createPinia())
})

const ask = async () => {
  const tip = ref<InstanceType<typeof CheckoutTip>>()
  const onConfirm = vi.fn()
  const app = createApp(() => h(CheckoutTip, { ref: tip, onConfirm }))
  app.mount(document.createElement('div'))
  tip.value!.open(8264)
  const dialog = () => document.querySelector<HTMLElement>('.van-dialog')!
  await vi.waitFor(() => expect(dialog()).toBeTruthy())
  return { app, onConfirm, dialog }
}

// The last column is how often `onConfirm` and `hide` must run: once on 200, not at all on 451.
test.each([
  [200, 'left', 1],
  [451, 'kept', 0],
])('on answer %i the hung room is %s', async (errno, _, confirmed) => {
  const answer = vi
    .spyOn($API.game, 'submitAction')
    .mockResolvedValue({ error: { errno, errmsg: '游戏进行中', usermsg: '' } })
  const game = useGame()
  const hide = vi.fn()
  game.setHangingRoom({ gId: 7 })
  game.setMyInitLevitatedSphere({ hide })
  game.setBolSpectator(true)

  const { app, onConfirm, dialog } = await ask()
  dialog().querySelector<HTMLElement>('.van-dialog__confirm')!.click()
  await vi.waitFor(() => expect(answer).toHaveBeenCalled())
  // The notice that has brought the question slides away.
  app.unmount()
  expect(answer.mock.lastCall?.[0]).toMatchObject({ gId: 7, actionType: 'spectateout' })
  // Lets the callbacks that follow the reply run; otherwise the expected 0 calls on 451 would
  // prove nothing.
  await new Promise((resolve) => setTimeout(resolve))
  expect(onConfirm).toHaveBeenCalledTimes(confirmed)
  expect(hide).toHaveBeenCalledTimes(confirmed)
  if (confirmed) expect(onConfirm).toHaveBeenCalledWith(8264)
})

test('the back key takes the question away, and nothing is left', async () => {
  const answer = vi.spyOn($API.game, 'submitAction').mockReset()
  const { dialog } = await ask()
  // True means that the key was handled. The second press must find no handler left over.
  expect(pressBack('backbutton')).toBe(true)
  await vi.waitFor(() => expect(dialog().style.display).toBe('none'))
  expect(pressBack('backbutton')).toBe(false)
  expect(answer).not.toHaveBeenCalled()
})
