/*
 * Checks that rewards wait for the real name check and stop after ten, even with eleven friends
 * and later deletions.
 */
import { expect, it } from 'vitest'
import { accountOf, createPlayer } from './accounts'
import { bindInviter, inviteCode, invitesOf, payInviter } from './invites'
import { players } from './world'

it('pays an inviter for up to ten friends, when their real names are checked', () => {
  const inviter = createPlayer()
  const coins = () => inviter.record.userAsset.coinNum
  const friends = Array.from({ length: 11 }, () => createPlayer())
  for (const friend of friends) {
    // Must come before `bindInviter`, which tries to pay at once.
    accountOf(friend).hasRealName = false
    bindInviter(friend, inviteCode(inviter))
  }
  expect([coins(), invitesOf(inviter).beMasterNeedNums]).toEqual([0, 0])
  for (const friend of friends) {
    accountOf(friend).hasRealName = true
    payInviter(friend)
  }
  // Ten rewards of 200 make 2000; the eleventh friend adds nothing.
  expect([coins(), invitesOf(inviter).totalBonus]).toEqual([2000, 2000])
  // A friend who deletes the account can be invited again, but an inviter gets only ten rewards.
  friends.forEach(({ uId }) => players.delete(uId))
  // Still unpaid, because rewards are counted separately from the players that exist.
  bindInviter(createPlayer(), inviteCode(inviter))
  expect([coins(), invitesOf(inviter).totalBonus]).toEqual([2000, 2000])
  expect(() => bindInviter(inviter, inviteCode(inviter))).toThrow()
})
