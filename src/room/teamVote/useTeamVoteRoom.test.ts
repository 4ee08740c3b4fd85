/*
 * Mounts a page for each kind of room, plays a click and counts the effects that reach the voice
 * engine. The fake engine is bound to the store before the page mounts, as if an earlier voice
 * room had left it there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { useGame } from '@/store'
import { playClick } from '@/utils/tap'
import { mountPage } from '../../../tests/mountPage'
import { faceToFace } from './faceToFace/variant'
import { typed } from './typed/variant'
import { useTeamVoteRoom } from './useTeamVoteRoom'
import { flagship, setVariant } from './variant'

vi.mock('@/room/session/useRoomSession', () => ({ useRoomSession: () => ({}) }))

it.each([
  ['click in a room with voice', flagship, 1],
  ['are silent in the typed room', typed, 0],
  ['are silent in the face-to-face room', faceToFace, 0],
])('taps %s, even if the player comes from a voice room', async (_, variant, clicks) => {
  setActivePinia(createPinia())
  const playEffect = vi.fn()
  // Members that the object lacks read as functions that do nothing, so only `playEffect` is
  // recorded.
  const engine = new Proxy({ playEffect } as never, { get: (own, name) => own[name] ?? (() => {}) })
  useGame().bindEngine(engine)
  setVariant(variant)
  mountPage({
    setup() {
      useTeamVoteRoom()
      return () => null
    },
  })
  playClick()
  await nextTick()
  expect(playEffect).toHaveBeenCalledTimes(clicks)
})
