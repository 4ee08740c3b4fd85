/**
 * The servers tell of a prize once, and it waits for the player to take it: the phone keeps it until he
 * has tapped 领取奖品. Not until that is answered, or a card that he can't close would come back for ever.
 */
import { storage } from '@/kit'
import type { BonusNoticeItem } from '@/records'
import { useUser } from '@/store'
import { ownProfile } from './profile'

const player = () => ownProfile()?.userBase.tolvaneId
const all = () => storage.get('prizes') || {}
const own = () => all()[`${player()}`] ?? []
const storePrizes = (prizes: readonly BonusNoticeItem[]) => {
  const id = player()
  if (id) storage.set('prizes', { ...all(), [id]: prizes.length ? prizes : undefined })
}

const otherPrizes = ({ id, rType }: BonusNoticeItem) =>
  own().filter((prize) => prize.id !== id || prize.rType !== rType)

export const receivePrize = (prize: BonusNoticeItem) => {
  useUser().pushWinningPrizesList(prize)
  // One that waits already may come again with each new connection, also while he takes it.
  if (useUser().winningPrizesList.includes(prize)) storePrizes([...otherPrizes(prize), prize])
}

/** It may stay on the screen, but it doesn't come back. */
export const dropPrize = (prize: BonusNoticeItem) => storePrizes(otherPrizes(prize))

/** Brings those that he has not taken. */
export const bringPrizes = () => own().forEach(useUser().pushWinningPrizesList)
