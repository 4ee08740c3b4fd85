/*
 * Checks who speaks and who is heard as the phase, the seat and the captain in the store change,
 * with a fake voice channel in place of a real one. `begin` starts a phase as a status would,
 * `comeBack` returns from the background, and `microphone` decides whether opening works. The
 * tested code reacts to the store and acts on `voice`, so the tests read the outcome from `state`
 * after a `settle`. A turn depends on the captain too: a new captain gives the same seat a new
 * turn.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ref } from 'vue'
import { $API } from '@/api'
import { setForeground } from '@/kit/pages'
import { TeamVotePhase as Phase, type SeatUser } from '@/records'
import type { RoomVoice } from '@/room/voice/useRoomVoice'
import { useGame } from '@/store'
import { mountPage } from '../../../tests/mountPage'
import { useSpeakingTurns } from './useSpeakingTurns'

vi.mock('@/kit', async (original) => ({
  ...(await original<object>()),
  vibrate() {},
}))

/**
 * Mock factories are moved above the imports, so what they use must be hoisted as well.
 */
const microphone = vi.hoisted(() => ({
  works: true,
  isInterrupted: false,
  appear: (() => {}) as (orElse: () => void) => void,
}))
vi.mock('@/room/voice/useOnMicrophoneAvailable', () => ({
  // Keeps the callback, so that a test can announce a microphone by calling `microphone.appear`.
  useOnMicrophoneAvailable: (step: typeof microphone.appear) => (microphone.appear = step),
}))

/** Whether the player's microphone is open, and whom the player hears. */
const state = { isSay: ref(false), hears: '' }
const voice = {
  isSay: state.isSay,
  // An interruption leaves the microphone marked as open although nobody hears the player.
  isHeard: () => state.isSay.value && !microphone.isInterrupted,
  open: async (orElse?: () => void) => {
    if (!microphone.works) return orElse?.()
    state.isSay.value = true
    microphone.isInterrupted = false
  },
  close: () => (state.isSay.value = false),
  hearAll: () => (state.hears = 'all'),
  hearNobody: () => (state.hears = 'nobody'),
  hearOnly: (uid: number) => (state.hears = `${uid}`),
} as unknown as RoomVoice

let turns: ReturnType<typeof useSpeakingTurns>
beforeEach(() => {
  vi.useFakeTimers()
  microphone.works = true
  setActivePinia(createPinia())
  useGame().setGameSelf({ userGame: { seqId: 2 } } as SeatUser)
  mountPage({
    setup() {
      turns = useSpeakingTurns(voice)
      return () => null
    },
  })
})
afterEach(() => void vi.useRealTimers())

const settle = () => vi.advanceTimersByTimeAsync(400)
/**
 * Returns whether the microphone was open after the return itself, and after the next status: the
 * later `serverTime` makes that status new.
 */
const comeBack = async () => {
  void setForeground(true)
  await settle()
  const heard = state.isSay.value
  const { gId, serverTime } = useGame().newestStatus
  useGame().setNewestStatus({ gId, serverTime: serverTime + 1 })
  await settle()
  return [heard, state.isSay.value]
}
const begin = async (phase: number, seat: number | '', isSpectator = false) => {
  const game = useGame()
  game.setBolSpectator(isSpectator)
  game.setToSayTolvaneId(77)
  game.setVideoSeqId(seat)
  game.setGameStatus(phase)
  await settle()
}

it.each([
  ["the player's own turn", Phase.speeches, 2, false, true, 'nobody'],
  ["another player's turn", Phase.speeches, 3, false, false, '77'],
  ['the turn of a seat that the player has left', Phase.speeches, 2, true, false, '77'],
  ['a phase without turns', Phase.captainPicks, 2, false, false, 'all'],
])('sets who speaks and who is heard in %s', async (_, phase, seat, isSpectator, speaks, hears) => {
  // In the spectator's case `gameSelf` still names seat 2, so a matching seat alone doesn't make
  // it the player's turn.
  await begin(phase, seat, isSpectator)
  expect([state.isSay.value, state.hears]).toEqual([speaks, hears])
})

it('notifies the player once per turn, even if the voice channel is joined during the turn', async () => {
  const game = useGame()
  await begin(Phase.speeches, 2)
  expect(game.gameCBgAudioArray).toHaveLength(1)
  game.setGameCBgAudioArray([])
  // Joining again opens the microphone, but the emptied array must stay empty: the notice was
  // already given at the start of the turn.
  voice.close()
  turns.afterJoin()
  await settle()
  expect([state.isSay.value, game.gameCBgAudioArray]).toEqual([true, []])
})

it('closes the microphone at the end of the turn, even if it opened late', async () => {
  await begin(Phase.speeches, 2)
  await begin(Phase.speeches, 3)
  expect(state.isSay.value).toBe(false)
  // An opening that finishes after the turn must be undone within the next 5 seconds.
  await voice.open()
  await vi.advanceTimersByTimeAsync(5000)
  expect(state.isSay.value).toBe(false)
})

it('a speech begins when the player comes back to the room, unless the player has ended it', async () => {
  void setForeground(false)
  await begin(Phase.speeches, 2)
  expect(state.isSay.value).toBe(false)
  // The phone may have slept: only a new status shows whose turn it is.
  expect(await comeBack()).toEqual([false, true])

  void setForeground(false)
  voice.close()
  // `isBanned` marks a speech that the player has ended; the new status must not open the
  // microphone again.
  useGame().setIsBanned(true)
  expect(await comeBack()).toEqual([false, false])
})

it('a silent speaker is heard as soon as a microphone works; a tap ends the speech only if none works', async () => {
  const end = vi
    .spyOn($API.game, 'submitAction')
    .mockResolvedValue({ error: { errno: 500 } } as never)
  // Each call names another captain or follows another phase, so that a new turn starts, this time
  // without a working microphone.
  const beginSilent = async (captain: number) => {
    microphone.works = false
    voice.close()
    useGame().setCurrentCaptain(captain)
    await begin(Phase.speeches, 2)
    expect(state.isSay.value).toBe(false)
  }
  const tap = async () => {
    void turns.overSay()
    await settle()
    return [state.isSay.value, end.mock.calls.length]
  }
  await beginSilent(1)
  const stayQuiet = vi.fn()
  microphone.appear(stayQuiet)
  expect(stayQuiet).toHaveBeenCalledOnce()
  microphone.works = true
  microphone.appear(stayQuiet)
  expect(state.isSay.value).toBe(true)

  await beginSilent(2)
  microphone.works = true
  expect(await tap()).toEqual([true, 0])
  voice.close()
  // The microphone has already been opened by a tap in this turn, so this tap ends the speech: the
  // count goes from 0 to 1.
  expect(await tap()).toEqual([false, 1])

  await beginSilent(3)
  expect(await tap()).toEqual([false, 2])

  // The same captain has another round of speeches: that counts as a new turn.
  await begin(Phase.captainPicks, '')
  await beginSilent(3)
  microphone.works = true
  expect(await tap()).toEqual([true, 2])

  // A phone call has interrupted the microphone: the first tap only opens it again.
  await beginSilent(5)
  microphone.works = true
  await voice.open()
  microphone.isInterrupted = true
  expect(await tap()).toEqual([true, 2])
  expect(voice.isHeard()).toBe(true)
  expect(await tap()).toEqual([true, 3])

  // The page still shows the turn from before it was hidden: another player may be speaking by now.
  await beginSilent(4)
  microphone.works = true
  void setForeground(false)
  void setForeground(true)
  // The count stays at 3: without a new status, the tap neither opens the microphone nor ends a
  // speech.
  expect(await tap()).toEqual([false, 3])
})

it('the player gets another turn under the next captain', async () => {
  await begin(Phase.speeches, 2)
  voice.close()
  useGame().setCurrentCaptain(4)
  await settle()
  expect(state.isSay.value).toBe(true)
})
