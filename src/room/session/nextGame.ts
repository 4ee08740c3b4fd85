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

const maxResultTries = 4
const retryDelay = 2000

/**
 * Whether a game is running, or its roles are being chosen. In card rooms, a finished game counts
 * as running until the room waits for players again. `gameStatus` alone isn't enough: it may still
 * be the last game's phase.
 */
export const isPlaying = () => {
  const { isStart, gameStatus } = useGame()
  return isStart || gameStatus === StorytellerPhase.roleBoard
}

/** Whether to show a game's result: the game is still open, or the room's next one hasn't begun. */
const isResultDue = (gId: Id) => {
  const { gameId, lastGameId, newestStatus } = useGame()
  const hasNextBegun = isPlaying() && !sameId(newestStatus.gId, gId)
  return sameId(gameId, gId) || (sameId(lastGameId, gId) && !hasNextBegun)
}

/**
 * Shows the result of a finished game, and queues the medals that the player earned in it, once for
 * each game. If the player is in another room or the next game has begun, only queues the medals.
 * Returns whether the result is shown.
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

/** Whether the result of the last game is open or still loading. */
export const isResultOpen = () => {
  const { gameOverRes, awaitedResult } = useGame()
  return !!(gameOverRes || awaitedResult)
}

/**
 * Call when a minimised room opens again. `clear` deletes the room's old data, but a result that is
 * still loading will be shown, unless the next game has begun by then. Call the returned function
 * to show a result that has already arrived.
 */
export const keepMissedResult = (clear: () => void) => {
  const game = useGame()
  const { lastGameId, awaitedResult, gameOverRes } = game
  clear()
  game.setLastGameId(lastGameId)
  game.setAwaitedResult(awaitedResult)
  // If there was no result before `clear`, change nothing: one may have arrived after `clear`.
  return () => gameOverRes && game.setGameOverRes(gameOverRes)
}

type AskResult = (ended: { gameId: Id }) => Promise<ImReply<Sent<GameOverRes>>>

/** Loads a game's result, with several tries; undefined if all fail or the result was pushed. */
const fetchResult = async (ask: AskResult, gameId: Id) => {
  for (let tries = 0; tries < maxResultTries; tries++) {
    if (tries) await new Promise((resolve) => setTimeout(resolve, retryDelay))
    if (tries && sameId(useGame().resultGId, gameId)) return
    const reply = await ask({ gameId }).catch(() => undefined)
    if (reply?.code === ImCode.ok && typeof reply.data === 'object' && reply.data)
      return received<GameOverRes>(reply.data)
  }
}

/**
 * Call with the id of the room's next game, which a finished game's status contains. If that id is
 * new, makes the open room join the next game, loads the finished game's result for `takeResult`,
 * and returns true. Otherwise returns false.
 */
export const handleNextGameId = (
  nextGId: number,
  askResult: AskResult,
  takeResult: (result: GameOverRes) => void,
) => {
  const game = useGame()
  const ended = game.gameId
  if (!nextGId || [0, game.newGameId, ended].some((id) => sameId(id, nextGId))) return false
  // Set `lastGameId` first: `newGameId` makes the room join the next game, which changes `gameId`.
  game.setLastGameId(ended)
  game.setNewGameId(nextGId)
  game.setAwaitedResult(ended)
  void fetchResult(askResult, ended).then((result) => {
    if (sameId(game.awaitedResult, ended)) game.setAwaitedResult('')
    if (!result) return
    // `takeResult` may also play sounds, which would be wrong in another room or game.
    if (isResultDue(ended)) takeResult(result)
    else handleResultOnce(result)
  })
  return true
}
