/**
 * The check-in card of the day. The servers send it only once, so the phone stores it until the
 * player has closed it or checked in, or the day ends: the system may end the app before the home
 * tab shows the card.
 */
import { storage } from '@/kit'
import type { InviteReward } from '@/records'
import { serverDay } from '@/server/day'
import { useUser } from '@/store'
import { ownProfile } from './profile'

const player = () => `${ownProfile()?.userBase.tolvaneId}`
const kept = () => storage.get('signInCards') || {}

const keep = (card?: InviteReward) => {
  const cards = Object.entries(kept()).filter(([, one]) => one?.day === serverDay())
  const own = card && { day: serverDay(), card }
  storage.set('signInCards', { ...Object.fromEntries(cards), [player()]: own })
}

export const receiveSignInCard = (card: InviteReward) => {
  keep(card)
  useUser().setInvitecodeRes(card)
}

/** Forgets the stored card: it may still be open, but doesn't return after a restart. */
export const dropSignInCard = () => keep()

/** Shows today's card again if the player has neither closed it nor checked in. */
export const showStoredCheckInCard = () => {
  const own = kept()[player()]
  if (own?.day === serverDay()) useUser().setInvitecodeRes(own.card)
}
