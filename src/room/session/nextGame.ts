import {
  type GameOverRes,
  type Id,
  ImCode,
  type ImReply,
  received,
  sameId,
  type Sent,
  StorytellerPhase,
} from '@/records'
import { useGame } from '@/store'

const maxTries = 4
const retryDelay = 2000

/** A storyteller picks the roles before his game runs. The phase alone may be that of a moment ago. */
export const isPlaying = () => {
  const { isStart, gameStatus } = useGame()
  return isStart || gameStatus === StorytellerPhase.roleBoard
}

/** A result shows as long as the room is in the finished game or waits for its next one. */
const isResultDue = (gId: Id) => {
  const { gameId, lastGameId, newestStatus } = useGame()
  const hasNextBegun = isPlaying() && !sameId(newestStatus.gId, gId)
  return sameId(gameId, gId) || (sameId(lastGameId, gId) && !hasNextBegun)
}

/**
 * Shows the result of a finished game and queues the medals that the player earned in it, once for
 * each game. Somebody who sits in another room or plays on by now gets only his medals. Tells
 * whether the result is shown now.
 */
export const handleResultOnce = (result: GameOverRes) => {
  const game = useGame()
  const gId = result.user?.userGame?.gId ?? 0
  if (gId && sameId(gId, game.resultGId)) return false
  game.setResultGId(gId)
  result.medalCompleteList?.forEach(game.pushWaitMedalArr)
  if (gId && !isResultDue(gId)) return false
  game.setGameOverRes(result)
  return true
}

/** How the last game ended stands before the player, or is on its way to him. */
export const isResultOpen = () => {
  const { gameOverRes, awaitedResult } = useGame()
  return !!(gameOverRes || awaitedResult)
}

/**
 * A game may end while its room is minimised. The way back clears the room of all but that; how
 * it ended the returned function shows.
 */
export const keepMissedResult = (clear: () => void) => {
  const game = useGame()
  const { lastGameId, awaitedResult, gameOverRes } = game
  clear()
  game.setLastGameId(lastGameId)
  game.setAwaitedResult(awaitedResult)
  // It may have come meanwhile.
  return () => gameOverRes && game.setGameOverRes(gameOverRes)
}

type AskResult = (ended: { gameId: Id }) => Promise<ImReply<Sent<GameOverRes>>>

/** Nothing when there is no result after several tries, or it came as a push meanwhile. */
const fetchResult = async (ask: AskResult, gameId: Id) => {
  for (let tries = 0; tries < maxTries; tries++) {
    if (tries) await new Promise((resolve) => setTimeout(resolve, retryDelay))
    if (tries && sameId(useGame().resultGId, gameId)) return
    const reply = await ask({ gameId }).catch(() => undefined)
    if (reply?.code === ImCode.ok && typeof reply.data === 'object' && reply.data)
      return received<GameOverRes>(reply.data)
  }
}

/**
 * A finished game names the room's next one in every status. The first time, its result is asked
 * for and handed to `take`; false when the next game is known already.
 */
export const registerNextGame = (
  nextGId: number,
  ask: AskResult,
  take: (result: GameOverRes) => void,
) => {
  const game = useGame()
  const ended = game.gameId
  if (!nextGId || [0, game.newGameId, ended].some((id) => sameId(id, nextGId))) return false
  // Joining the next game starts as soon as its id is known, and changes `gameId`.
  game.setLastGameId(ended)
  game.setNewGameId(nextGId)
  game.setAwaitedResult(ended)
  void fetchResult(ask, ended).then((result) => {
    if (sameId(game.awaitedResult, ended)) game.setAwaitedResult('')
    if (!result) return
    // Elsewhere its sounds would be out of place.
    if (isResultDue(ended)) take(result)
    else handleResultOnce(result)
  })
  return true
}
