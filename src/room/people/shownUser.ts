import type { TakenSeat } from '@/records'
import { useGame } from '@/store'

/** Whether the user card still shows the same player: answers may come late. */
export const isShown = ({ userBase }: TakenSeat) =>
  useGame().showUserData?.userBase.tolvaneId === userBase.tolvaneId

/** Shows on the card what an own action has changed; the seats follow with the next status. */
export const changeShownUser = (user: TakenSeat, change: Partial<TakenSeat>) => {
  const game = useGame()
  if (isShown(user)) game.setShowUserData({ ...game.showUserData!, ...change })
}
