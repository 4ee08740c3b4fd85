/*
 * Checks when teen mode keeps a player out of a room, and that switching it off lifts the block.
 * Play time depends on the weekday and hour of the phone, so the room cases fix the clock. A
 * refused entry must also open the pop-up, so each case asserts both.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, expect, test, vi } from 'vitest'
import { $API } from '@/api'
import { storage } from '@/kit'
import { useDialogue } from '@/store'
import { switchTeenMode, teenMayPlay } from './teenMode'

afterEach(() => void vi.useRealTimers())

// 2 January 2026 is a Friday.
test.each([
  ['1', '2026-01-02T20:30', true],
  ['1', '2026-01-02T21:00', false],
  ['1', '2026-01-01T20:30', false],
  ['1', '2026-01-04T19:59', false],
  [1, '2026-01-04T20:00', true],
  ['2', '2026-01-01T03:00', true],
  ['', '2026-01-01T03:00', true],
])('with teen mode %j at %s, the player may enter a room: %s', (youngStatus, time, may) => {
  setActivePinia(createPinia())
  // These times name no zone and are read as local time, like `getDay` and `getHours`: 20:00 is
  // still allowed, 21:00 no longer.
  vi.useFakeTimers({ now: new Date(time) })
  storage.set('youngStatus', youngStatus)
  expect(teenMayPlay()).toBe(may)
  expect(useDialogue().chenmiShow).toBe(!may)
})

test('a player who switches teen mode off may enter rooms again', async () => {
  setActivePinia(createPinia())
  const dialogue = useDialogue()
  dialogue.setYoung(false)
  dialogue.setChenmiShow(true)
  const error = { errno: 200, errmsg: '', usermsg: '' }
  vi.spyOn($API.user, 'setJuvenile').mockResolvedValue({ error })
  expect(await switchTeenMode(false, '1234')).toBe(true)
  expect(dialogue).toMatchObject({ young: true, chenmiShow: false })
})
