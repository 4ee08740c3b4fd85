import { expect, it } from 'vitest'
import { accountOf, createPlayer } from './accounts'
import { bindInviter, inviteCode, invitesOf, payInviter } from './invites'
import { players } from './world'

it('pays for ten invited friends, each once his real name is checked', () => {
  const inviter = createPlayer()
  const coins = () => inviter.record.userAsset.coinNum
  const friends = Array.from({ length: 11 }, () => createPlayer())
  for (const friend of friends) {
    accountOf(friend).hasRealName = false
    bindInviter(friend, inviteCode(inviter))
  }
  expect([coins(), invitesOf(inviter).beMasterNeedNums]).toEqual([0, 0])
  for (const friend of friends) {
    accountOf(friend).hasRealName = true
    payInviter(friend)
  }
  expect([coins(), invitesOf(inviter).totalBonus]).toEqual([2000, 2000])
  // Deleted and registered again, a friend is somebody new, but the count stands.
  friends.forEach(({ uId }) => players.delete(uId))
  bindInviter(createPlayer(), inviteCode(inviter))
  expect([coins(), invitesOf(inviter).totalBonus]).toEqual([2000, 2000])
  expect(() => bindInviter(inviter, inviteCode(inviter))).toThrow()
})
