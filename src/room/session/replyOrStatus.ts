import { watch } from 'vue'
import { ApiErrno, type ApiReply, sameId } from '@/records'
import { tellNoAnswer } from '@/server/request'
import { stopRetrying } from '@/server/roomActions'
import { useGame } from '@/store'
import type { Room } from './roomContext'

/** For so long a player waits until a status tells what became of a lost answer. ms */
const statusTimeout = 3000

/** After a lost answer: the next status knows whether the server did it all the same. */
export const nextStatus = ({ refreshStatus }: Pick<Room, 'refreshStatus'>) =>
  Promise.race([refreshStatus(), new Promise((resolve) => setTimeout(resolve, statusTimeout))])

/** Tells whether the player is still in the game that is open now. */
export const markRoom = () => {
  const game = useGame()
  const { gameId } = game
  return () => game.inGame && sameId(game.gameId, gameId)
}

const done: ApiReply = { error: { errno: ApiErrno.ok, errmsg: '', usermsg: '' } }

/**
 * The answer to what a player asks of his room. It may come late or never: a status that shows it done
 * is as good. Without both he is told so, unless he has left the room meanwhile.
 */
export const replyOrStatus = async (
  room: Pick<Room, 'refreshStatus'>,
  request: Promise<ApiReply>,
  isDone: () => boolean,
): Promise<ApiReply | undefined> => {
  const isHere = markRoom()
  let stop = () => {}
  const shown = new Promise<undefined>((resolve) => {
    stop = watch(
      () => !isHere() || isDone(),
      (isOver) => isOver && resolve(undefined),
    )
  })
  const answer = request.catch(async () => void (await nextStatus(room)))
  const reply = await Promise.race([answer, shown])
  stop()
  stopRetrying(request)
  if (!isHere()) return
  if (reply) return reply
  if (isDone()) return done
  tellNoAnswer()
}
