/*
 * Checks `received` from both sides: texts in the listed number fields become numbers, even inside
 * lists and nested objects, and everything else stays as sent.
 */
import { expect, test } from 'vitest'
import { received } from './sent'

test.each([
  ['flags and seats', { isMember: '1', seqId: '0', isDie: 0 }, { isMember: 1, seqId: 0, isDie: 0 }],
  ['lists of seats', { lockSeats: ['3', 4], voteTrue: [] }, { lockSeats: [3, 4], voteTrue: [] }],
  ['nested objects', [{ user: { isSelf: '1' } }], [{ user: { isSelf: 1 } }]],
])('`received` converts texts to numbers in %s', (_, sent, record) => {
  expect(received(sent as never)).toEqual(record)
})

// `Number('')` is 0, so without the check for empty texts, `showCheckSeqId: ''` would turn into
// seat 0. `teamCaptainSeqId` keeps '0' because `numberNames` doesn't list it.
test.each([
  ['empty and missing values', { showCheckSeqId: '', isSelf: null, seqId: undefined }],
  ['ids', { gId: '7', tolvaneId: '100001' }],
  ['other texts', { teamResult: '组队成功', teamCaptainSeqId: '0', content: '1', nickName: '12' }],
  ['numbers', { game: { status: 7000 }, users: [{ seqId: 1 }] }],
])("`received` doesn't change %s", (_, sent) => {
  // `toBe` compares identity: a copy with equal content would fail, since `received` must return
  // the same object if nothing changes.
  expect(received(sent as never)).toBe(sent)
})
