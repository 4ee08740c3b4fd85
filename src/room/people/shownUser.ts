import type { TakenSeat } from '@/records'
import { useGame } from '@/store'

/** Whether the user card still shows this player: replies may arrive late. */
export const isShown = ({ userBase }: TakenSeat) =>
  useGame().showUserData?.userBase.tolvaneId === userBase.tolvaneId

/** Shows a change, e.g. of `userFollow`, on the player's open card. Statuses don't update cards. */
export const changeShownUser = (user: TakenSeat, change: Partial<TakenSeat>) => {
  const game = useGame()
  if (isShown(user)) game.setShowUserData({ ...game.showUserData!, ...change })
}
