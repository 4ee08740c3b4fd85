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

const microphone = vi.hoisted(() => ({
  works: true,
  isInterrupted: false,
  appear: (() => {}) as (orElse: () => void) => void,
}))
vi.mock('@/room/voice/useMicrophoneChange', () => ({
  useMicrophoneChange: (step: typeof microphone.appear) => (microphone.appear = step),
}))

/** What the player can say and hear. */
const state = { isSay: ref(false), hears: '' }
const voice = {
  isSay: state.isSay,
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
  ['his own turn', Phase.speeches, 2, false, true, 'nobody'],
  ["somebody else's turn", Phase.speeches, 3, false, false, '77'],
  ['a turn that he watches from his old seat', Phase.speeches, 2, true, false, '77'],
  ['a phase without turns', Phase.captainPicks, 2, false, false, 'all'],
])('in %s', async (_, phase, seat, isSpectator, speaks, hears) => {
  await begin(phase, seat, isSpectator)
  expect([state.isSay.value, state.hears]).toEqual([speaks, hears])
})

it('calls the player once to his turn, though the channel is joined in the middle of it', async () => {
  const game = useGame()
  await begin(Phase.speeches, 2)
  expect(game.gameCBgAudioArray).toHaveLength(1)
  game.setGameCBgAudioArray([])
  voice.close()
  turns.afterJoin()
  await settle()
  expect([state.isSay.value, game.gameCBgAudioArray]).toEqual([true, []])
})

it('closes with the end of the turn, also a microphone that was opened late', async () => {
  await begin(Phase.speeches, 2)
  await begin(Phase.speeches, 3)
  expect(state.isSay.value).toBe(false)
  await voice.open()
  await vi.advanceTimersByTimeAsync(5000)
  expect(state.isSay.value).toBe(false)
})

it('nobody is heard who is elsewhere: he gets the word when he is back, unless he gave it away', async () => {
  void setForeground(false)
  await begin(Phase.speeches, 2)
  expect(state.isSay.value).toBe(false)
  // His phone may have slept: only a status tells whose turn it is.
  expect(await comeBack()).toEqual([false, true])

  void setForeground(false)
  voice.close()
  useGame().setIsBanned(true)
  expect(await comeBack()).toEqual([false, false])
})

it('who is silent in his turn speaks as soon as he can, and a tap ends his speech only if he cannot', async () => {
  const end = vi
    .spyOn($API.game, 'submitAction')
    .mockResolvedValue({ error: { errno: 500 } } as never)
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
  expect(await tap()).toEqual([false, 1])

  await beginSilent(3)
  expect(await tap()).toEqual([false, 2])

  // A captain comes again, and so does the turn.
  await begin(Phase.captainPicks, '')
  await beginSilent(3)
  microphone.works = true
  expect(await tap()).toEqual([true, 2])

  // A phone call has silenced him: the first tap opens another microphone.
  await beginSilent(5)
  microphone.works = true
  await voice.open()
  microphone.isInterrupted = true
  expect(await tap()).toEqual([true, 2])
  expect(voice.isHeard()).toBe(true)
  expect(await tap()).toEqual([true, 3])

  // He sees an old turn: it may be somebody else's by now.
  await beginSilent(4)
  microphone.works = true
  void setForeground(false)
  void setForeground(true)
  expect(await tap()).toEqual([false, 3])
})

it('a turn comes again with the next captain', async () => {
  await begin(Phase.speeches, 2)
  voice.close()
  useGame().setCurrentCaptain(4)
  await settle()
  expect(state.isSay.value).toBe(true)
})
