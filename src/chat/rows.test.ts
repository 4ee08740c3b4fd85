/*
 * Checks the rules for the rows of the chat pages: which messages belong to a conversation, which
 * game a card names, which time is shown, and which addresses are valid.
 */
import { expect, test, vi } from 'vitest'
import type { ChatMessage } from '@/records'
import { chatOfAddress } from './openChatPage'
import { belongsTo, chatTime, invitedGame } from './rows'

const row = (user_id: number | string, receiver_id: number | string, talk_type = 1) =>
  ({ user_id, receiver_id, talk_type }) as ChatMessage

test.each([
  ["the player's message to the partner", row(5, 6), true],
  ["the partner's reply, with ids as texts", row('6', '5'), true],
  ["the player's message to somebody else", row(5, 7), false],
  ["the partner's message in a group", row(6, 5, 2), false],
])('a conversation shows %s: %s', (_, message, shows) => {
  // The player is 5 and the partner 6.
  expect(belongsTo({ receiver_id: 6, talk_type: 1, name: '' }, 5)(message)).toBe(shows)
})

test('a group shows the messages of all players to it, and no others', () => {
  const ofGroup = belongsTo({ receiver_id: 6, talk_type: 2, name: '' }, 5)
  // The third message goes to the player with number 6, not to the group with that number:
  // `talk_type` tells them apart.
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

test.each([
  ['Asia/Shanghai', '03:46', '2026-12-29'],
  ['Europe/London', '19:46', '2026-12-28'],
])('in %s, a conversation shows the local time, and after a day the date', (zone, ...shown) => {
  vi.stubEnv('TZ', zone)
  const updated_at = '2026-12-29 03:46:07'
  // The text is in UTC+8, so in London this moment is 19:46 on the day before.
  const sent = Date.parse(`${updated_at}+08:00`)
  const time = (ago: number) =>
    chatTime({ updated_at, updated_timestamp: sent / 1000 }, sent + ago * 1000)
  // Exactly 24 hours still give the time; one second more gives the date.
  expect([time(86_400), time(86_401)]).toEqual(shown)
  // Without a timestamp, the date comes from the text, whatever the zone.
  expect(chatTime({ updated_at }, sent)).toBe('2026-12-29')
  expect(chatTime({ updated_at: '2026-12-28' }, sent)).toBe('')
  vi.unstubAllEnvs()
})

// `null` is valid JSON but can't be destructured, and "6;x" isn't a plain number.
test.each([['%'], ['{"receiver_id":"6;x"}'], ['null'], ['']])(
  'an address with %j opens no conversation',
  (text) => expect(chatOfAddress(text)).toBeUndefined(),
)
