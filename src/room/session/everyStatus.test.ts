import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, it, vi } from 'vitest'
import { $API } from '@/api'
import { useGame } from '@/store'
import { createPlayer } from '../../../sandbox/accounts'
import { testLobby } from '../../../sandbox/rooms/testLobby'
import { gameCSBack as readAutoStoryteller } from '@/room/autoStoryteller/status'
import { gameCSBack as readCards } from '@/room/cards/status'
import { gameBSBack } from '@/room/storyteller/status'
import { gameSBack } from '@/room/teamVote/status'

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  vi.spyOn($API.chat, 'OstravelGameVoteDataRequest').mockRejectedValue('not asked here')
})

const ofMessagingServer = (read: (reply: never) => void) => (data: object) =>
  read({ code: 200, message: '', data } as never)
const ofGameServer = (reply: object) =>
  readAutoStoryteller({ error: { errno: 200 }, ...reply } as never)

it.each([
  ['team-vote', 0, 1, 'api/v1/game/status', ofMessagingServer(gameSBack)],
  ['face-to-face', 0, 2, 'api/v1/game/statusbyofflinemeeting', ofMessagingServer(gameSBack)],
  ['typed', 0, 3, 'api/v1/game/statusbycharacters', ofMessagingServer(gameSBack)],
  ['Lancelot', 1, 1, 'api/v1/game/lansstatus', ofMessagingServer(gameSBack)],
  ['storyteller', 2, 1, 'api/v1/ostravelgame/status', ofMessagingServer(gameBSBack)],
  ['party', 2, 4, 'api/v1/ostravelgame/disstatus', ofMessagingServer(gameBSBack)],
  ['automatic storyteller', 2, 2, 'g/ostravelstatus', ofGameServer],
  ['card', 3, 1, 'api/v1/morvantigame/status', ofMessagingServer(readCards)],
])('stores the status of a %s room', (_, zType, gameType, path, read) => {
  const { lobby, call } = testLobby()
  const [player, other] = [createPlayer({}), createPlayer({})]
  const room = lobby.open({ zType, gameType })
  // In a party, the first player becomes the host, who isn't included in `roomPlayerNum`: let an
  // extra player join first.
  if (room.kind.seatToJoin) lobby.enter(createPlayer({}), room, 'join')
  for (const guest of [player, other]) lobby.enter(guest, room, 'join')
  const { gId } = room.table
  useGame().setGameId(gId)

  const status = call(player, path, { gId, gameId: gId }) as {
    game: { serverTime: number }
    zroom: object
  }
  read(status)
  const game = useGame()
  expect([game.gameStatus, game.roomPlayerNum, game.isStart]).toEqual([1000, 2, false])
  expect(game.gameSelf?.userBase.tolvaneId).toBe(player.record.userBase.tolvaneId)
  expect(game.gameUserList.user.map(({ userBase }) => userBase.tolvaneId)).toContain(
    other.record.userBase.tolvaneId,
  )

  // Some servers send no list if no seat is locked.
  read({ ...status, zroom: { ...status.zroom, lockSeats: null } })
  expect([game.lockSeats, game.lockIndex]).toEqual([[], []])

  const { serverTime } = status.game
  const readOlder = (seconds: number, bolSpectator: number) =>
    read({ ...status, bolSpectator, game: { ...status.game, serverTime: serverTime - seconds } })
  // A status that is 14 s older than the newest one is ignored: its reply may have been late.
  readOlder(14, 1)
  expect(game.bolSpectator).toBe(false)
  readOlder(0, 1)
  expect(game.bolSpectator).toBe(true)
  // If the server's clock was set back by an hour, its new statuses count although they seem older.
  readOlder(3600, 0)
  expect(game.bolSpectator).toBe(false)
  readOlder(3598, 1)
  expect(game.bolSpectator).toBe(true)
})
