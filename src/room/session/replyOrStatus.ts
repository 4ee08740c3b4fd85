import { watch } from 'vue'
import { ApiErrno, type ApiReply, sameId } from '@/records'
import { toastNoReply } from '@/server/request'
import { stopRetrying } from '@/server/roomActions'
import { useGame } from '@/store'
import type { Room } from './roomContext'

/** Longest wait for a status after a lost reply, in ms. */
const statusTimeout = 3000

/**
 * Call after a lost reply: waits for a status, which shows whether the server did the action. Also
 * resolves if no status has arrived after `statusTimeout`.
 */
export const nextStatus = ({ refreshStatus }: Pick<Room, 'refreshStatus'>) =>
  Promise.race([refreshStatus(), new Promise((resolve) => setTimeout(resolve, statusTimeout))])

/** Remembers the open game. Returns a function that checks whether the player is still in it. */
export const createStillHereCheck = () => {
  const game = useGame()
  const { gameId } = game
  return () => game.inGame && sameId(game.gameId, gameId)
}

const done: ApiReply = { error: { errno: ApiErrno.ok, errmsg: '', usermsg: '' } }

/**
 * Resolves with the reply to a request, or as soon as a status shows that the request was carried
 * out. If neither arrives, shows a toast and resolves with undefined; also undefined if the player
 * has left the room or the next game has opened.
 */
export const replyOrStatus = async (
  room: Pick<Room, 'refreshStatus'>,
  request: Promise<ApiReply>,
  isDone: () => boolean,
): Promise<ApiReply | undefined> => {
  const isHere = createStillHereCheck()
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
  toastNoReply()
}
