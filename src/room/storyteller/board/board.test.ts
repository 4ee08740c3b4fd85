/*
 * Checks the quotas of roles by player count, the effect of the baron on them, and the grouping of
 * dealt ids by type.
 */
import { expect, test } from 'vitest'
import { type Board, boardOf, emptyBoard, newBoard, quotas, toggleRole } from './board'

const withBaron: Board = { ...emptyBoard, 3: [2] }
/**
 * Integer keys come out in ascending order, so the four numbers are types 1 to 4.
 */
const counts = (players: number, board: Board) => Object.values(quotas(players, board))

test.each([
  [4, [2, 0, 1, 1], [0, 2, 1, 1]],
  [6, [4, 0, 1, 1], [2, 2, 1, 1]],
  [7, [5, 0, 1, 1], [3, 2, 1, 1]],
  [9, [5, 2, 1, 1], [3, 4, 1, 1]],
  [10, [7, 0, 2, 1], [5, 2, 2, 1]],
  [12, [7, 2, 2, 1], [5, 4, 2, 1]],
])(
  'with %i players, each type has its number of roles, with and without the baron',
  (players, plain, baron) => {
    // With 9 players, 5, 2, 1, 1 becomes 3, 4, 1, 1: the sum stays 9.
    expect([counts(players, newBoard), counts(players, withBaron)]).toEqual([plain, baron])
  },
)

test('choosing or removing the baron removes roles that are too many by then', () => {
  const baron = { roleId: 2, type: 3 } as const
  const full: Board = { ...newBoard, 1: [10, 11, 12, 13, 14] }
  // With 8 players the baron lowers the townsfolk from 5 to 3, so the two chosen last go. Without
  // him, outsiders drop from 3 to 1.
  const came = toggleRole(full, baron, 8)
  expect(came.board).toEqual({ ...newBoard, 1: [10, 11, 12], 3: [2] })
  expect(came.message).toContain('已删除多选的村民')
  const left = toggleRole({ ...came.board, 2: [7, 8, 9] }, baron, 8)
  expect(left.board[2]).toEqual([7])
  expect(left.message).toContain('已删除多选的外来者')
})

test('no role is added to a full type, and drawn roles are grouped by type', () => {
  const board = boardOf(['1', 5, 6, 9, 10, 22])
  expect(board).toEqual({ 1: [10, 22], 2: [6, 9], 3: [5], 4: [1] })
  expect(toggleRole(board, { roleId: 3, type: 3 }, 8)).toEqual({
    board,
    message: '已到达选择上限',
  })
})
