/**
 * Prizes that the player hasn't claimed yet. The servers may announce a prize only once, so the
 * phone stores it until the player taps 领取奖品. It is deleted then, before the reply arrives: the
 * prize's card can't be closed, and after a lost reply it would return at every start.
 */
import { storage } from '@/kit'
import type { BonusNoticeItem } from '@/records'
import { useUser } from '@/store'
import { ownProfile } from './profile'

const player = () => ownProfile()?.userBase.tolvaneId
const all = () => storage.get('prizes') || {}
const own = () => all()[`${player()}`] ?? []
const replaceStoredPrizes = (prizes: readonly BonusNoticeItem[]) => {
  const id = player()
  if (id) storage.set('prizes', { ...all(), [id]: prizes.length ? prizes : undefined })
}

const storedPrizesExcept = ({ id, rType }: BonusNoticeItem) =>
  own().filter((prize) => prize.id !== id || prize.rType !== rType)

export const receivePrize = (prize: BonusNoticeItem) => {
  useUser().pushWinningPrizesList(prize)
  // A prize that is being claimed may arrive again with a new connection: don't store it then.
  if (useUser().winningPrizesList.includes(prize))
    replaceStoredPrizes([...storedPrizesExcept(prize), prize])
}

/** Forgets a stored prize: it may still be on the screen, but doesn't return after a restart. */
export const dropPrize = (prize: BonusNoticeItem) => replaceStoredPrizes(storedPrizesExcept(prize))

/** Shows the player's stored prizes again. */
export const showUnclaimedPrizes = () => own().forEach(useUser().pushWinningPrizesList)
