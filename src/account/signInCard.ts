/**
 * The servers send a day's card once, and it waits for the home tab: the phone keeps it until the
 * player has closed it or signed in, since the system may end the app before he sees it.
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

/** The card may stay open, but it doesn't come back. */
export const dropSignInCard = () => keep()

/** Brings the card of today that was not seen to its end. */
export const bringSignInCard = () => {
  const own = kept()[player()]
  if (own?.day === serverDay()) useUser().setInvitecodeRes(own.card)
}
