import { createPinia, setActivePinia } from 'pinia'
import { expect, it } from 'vitest'
import { defineComponent } from 'vue'
import type { ApiReply } from '@/records'
import { mountPanel } from '@/room/testPanel'
import { useGame } from '@/store'
import { useMove } from './useMove'

const ok = { error: { errno: 200, errmsg: '', usermsg: '' } }

it('a lost move may count: the choices stay locked until a status has told', async () => {
  setActivePinia(createPinia())
  let moves!: ReturnType<typeof useMove>
  let tell = () => {}
  const Panel = defineComponent(() => {
    moves = useMove()
    return () => null
  })
  const { unmount } = mountPanel(
    Panel,
    {},
    {
      refreshStatus: () => new Promise<void>((resolve) => (tell = resolve)),
    },
  )
  const lost = moves.move(() => Promise.reject('lost'), 'vote')
  await new Promise((resolve) => setTimeout(resolve))
  expect(moves.isMoving.value).toBe(true)
  tell()
  await lost
  expect(moves.isMoving.value).toBe(false)
  unmount()
})

it('the answer to the newest move frees the choices, though an earlier one has none yet', async () => {
  setActivePinia(createPinia())
  useGame().setGameStatus(9000)
  let moves!: ReturnType<typeof useMove>
  const Panel = defineComponent(() => {
    moves = useMove()
    return () => null
  })
  const { unmount } = mountPanel(Panel)
  void moves.move(() => new Promise<ApiReply>(() => {}), 'team')
  const second = moves.move(async () => ok, 'vote')
  expect(moves.choice('vote')).toEqual({ disabled: true, 'aria-busy': true })
  await second
  expect(moves.isMoving.value).toBe(false)
  unmount()
})
