import { expect, test } from 'vitest'
import type { ChatMessage } from '@/records'
import { talkOfAddress } from './openTalk'
import { belongsTo, invitedGame, talkTime } from './rows'

const row = (user_id: number | string, receiver_id: number | string, talk_type = 1) =>
  ({ user_id, receiver_id, talk_type }) as ChatMessage

test.each([
  ['what I wrote to him', row(5, 6), true],
  ['his answer, with ids as text', row('6', '5'), true],
  ['what I wrote to somebody else', row(5, 7), false],
  ['what he wrote in a group', row(6, 5, 2), false],
])('a conversation shows %s: %s', (_, message, shows) => {
  expect(belongsTo({ receiver_id: 6, talk_type: 1, name: '' }, 5)(message)).toBe(shows)
})

test('a group shows what anybody wrote to it', () => {
  const ofGroup = belongsTo({ receiver_id: 6, talk_type: 2, name: '' }, 5)
  expect([row(7, 6, 2), row(5, 6, 2), row(5, 6), row(7, 8, 2)].map(ofGroup)).toEqual([
    true,
    true,
    false,
    false,
  ])
})

test.each([
  [{ ztype: '3', game_type: 1 }, 'Morvanti'],
  [{ game_type: 1 }, 'Tolvane'],
  [{ game_type: 2, zroom_game_type: 4 }, '娱乐房'],
  [{ game_type: 2, zroom_game_type: 1 }, 'Ostravel'],
])('a card of %j invites to %s', (card, game) => {
  expect(invitedGame(card as ChatMessage)).toBe(game)
})

test('a conversation of more than a day ago has a date', () => {
  const time = (ago: number) =>
    talkTime({ updated_at: '2026-12-28 21:46:07', updated_timestamp: 1e6 - ago }, 1e9)
  expect([time(86_400), time(86_401)]).toEqual(['21:46', '2026-12-28'])
  expect(talkTime({ updated_at: '2026-12-28' })).toBe('')
})

test.each([['%'], ['{"receiver_id":"6;x"}'], ['null'], ['']])(
  'an address with %j opens no conversation',
  (text) => expect(talkOfAddress(text)).toBeUndefined(),
)
