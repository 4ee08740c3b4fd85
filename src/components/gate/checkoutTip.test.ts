import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h, ref } from 'vue'
import { $API } from '@/api'
import { useGame } from '@/store'
import CheckoutTip from './CheckoutTip.vue'

beforeEach(() => {
  document.body.innerHTML = '<div id="frame"></div>'
  setActivePinia(createPinia())
})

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

  const tip = ref<InstanceType<typeof CheckoutTip>>()
  const onConfirm = vi.fn()
  createApp(() => h(CheckoutTip, { ref: tip, onConfirm })).mount(document.createElement('div'))
  tip.value!.open(8264)
  const button = () => document.querySelector<HTMLElement>('.van-dialog__confirm')!
  await vi.waitFor(() => expect(button()).toBeTruthy())
  button().click()

  await vi.waitFor(() => expect(answer).toHaveBeenCalled())
  expect(answer.mock.lastCall?.[0]).toMatchObject({ gId: 7, actionType: 'spectateout' })
  await new Promise((resolve) => setTimeout(resolve))
  expect(onConfirm).toHaveBeenCalledTimes(confirmed)
  expect(hide).toHaveBeenCalledTimes(confirmed)
  if (confirmed) expect(onConfirm).toHaveBeenCalledWith(8264)
})
