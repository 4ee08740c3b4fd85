import { storage } from '@/kit'
import { type GameOverRes, ImCode, type ImReply } from '@/records'
import { type Id, useGame } from '@/store'

const keepMedals = ({ medalCompleteList }: GameOverRes) =>
  medalCompleteList?.forEach(useGame().pushWaitMedalArr)

/** Shows the result of a finished game and queues the medals that the player earned in it. */
export const keepResult = (result: GameOverRes) => {
  useGame().setGameOverRes(result)
  keepMedals(result)
}

type AskResult = (ended: { uId: string; gameId: Id }) => Promise<ImReply<GameOverRes>>

/**
 * A finished game names the room's next one in every status. The first time, its result is asked
 * for and handed to `take`; false when the next game is known already.
 */
export const takeNextGame = (
  nextGId: number,
  ask: AskResult,
  take: (result: GameOverRes) => void,
) => {
  const game = useGame()
  const ended = game.gameId
  if (!nextGId || [game.newGameId, ended].some((id) => Number(id) === nextGId)) return false
  // Joining the next game starts as soon as its id is known, and changes `gameId`.
  game.setNewGameId(nextGId)
  ask({ uId: storage.get('uid'), gameId: ended })
    .then(({ code, data }) => {
      if (code !== ImCode.ok || typeof data !== 'object' || !data) return
      // Somebody who sits in another room by now gets only his medals.
      if (game.newGameId === nextGId) take(data)
      else keepMedals(data)
    })
    .catch(() => {})
  return true
}
