import { expect, it } from 'vitest'
import { RoomType } from '@/records'
import { creations, type RoomLetter } from '@/room/entry/newRooms'
import { kindOf } from '@/room/entry/roomKinds'
import { shareTexts } from '@/room/people/shareTexts'
import { mountPage } from '../../../tests/mountPage'
import CreateRoom from './CreateRoom.vue'

it.each(Object.entries(RoomType))('players can create and share a room: %s', (name, type) => {
  // Skip face-to-face rooms: they have their own button on the home tab, and are shared with the
  // texts for text rooms.
  if (name === 'faceToFace') return
  const letter = (kindOf(type)!.letter || 'A') as RoomLetter
  expect(creations[letter]).toBeDefined()
  expect(shareTexts(`game${letter}`, 1, 6).title).not.toBe('')

  const { host } = mountPage(CreateRoom)
  expect(host.querySelector(`img[src*="/room_${letter}"]`)).not.toBeNull()
})
