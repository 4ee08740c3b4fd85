import { expect, test } from 'vitest'
import { received } from './sent'

test.each([
  ['flags and seats', { isMember: '1', seqId: '0', isDie: 0 }, { isMember: 1, seqId: 0, isDie: 0 }],
  ['lists of seats', { lockSeats: ['3', 4], voteTrue: [] }, { lockSeats: [3, 4], voteTrue: [] }],
  ['what is deep inside', [{ user: { isSelf: '1' } }], [{ user: { isSelf: 1 } }]],
])('makes numbers of %s', (_, sent, record) => {
  expect(received(sent as never)).toEqual(record)
})

test.each([
  ['is empty or missing', { showCheckSeqId: '', isSelf: null, seqId: undefined }],
  ['is an id', { gId: '7', tolvaneId: '100001' }],
  ['is a text', { teamResult: '组队成功', teamCaptainSeqId: '0', content: '1', nickName: '12' }],
  ['is a number already', { game: { status: 7000 }, users: [{ seqId: 1 }] }],
])('hands on as it is what %s', (_, sent) => {
  expect(received(sent as never)).toBe(sent)
})
