import type { InviteRecord } from '../src/records'
import { accountOf } from './accounts'
import { codeOfNumber } from './inviteCode'
import { byTolvaneId, type Player, players, Refusal } from './world'

const reward = { diamonds: 200, times: 10 }
const gamesToPlay = 3

export const inviteCode = ({ record }: Player): string => codeOfNumber(record.userBase.tolvaneId)

const inviteesOf = (player: Player): Player[] =>
  [...players.values()].filter((other) => accountOf(other).invitedBy === player)

/** Number of rewards that each inviter got, including those for friends with deleted accounts. */
const paidInvitations = new WeakMap<Player, number>()
const paidInvitationsOf = (player: Player): number => paidInvitations.get(player) ?? 0

/**
 * Pays the inviter of `player` once the player's real name is checked. An inviter is paid for ten
 * friends at most.
 */
export function payInviter(player: Player): void {
  const { invitedBy, hasRealName } = accountOf(player)
  if (!invitedBy || !hasRealName || paidInvitationsOf(invitedBy) >= reward.times) return
  paidInvitations.set(invitedBy, paidInvitationsOf(invitedBy) + 1)
  invitedBy.record.userAsset.coinNum += reward.diamonds
}

export function bindInviter(player: Player, code = ''): void {
  const inviter = byTolvaneId(parseInt(code, 36))
  if (!inviter || inviter === player) throw new Refusal(500, '邀请码不存在')
  accountOf(player).invitedBy = inviter
  payInviter(player)
}

export function invitesOf(player: Player) {
  const invitees = inviteesOf(player)
  return {
    inviteList: invitees.map(({ record: { userBase, userOutcome } }): InviteRecord => ({
      portraitUrl: userBase.cdnPortraitUrl,
      nickName: userBase.nickName,
      isRegister: 1,
      isPlayGame: userOutcome.totalNum >= gamesToPlay ? 1 : 0,
    })),
    totalBonus: reward.diamonds * paidInvitationsOf(player),
    beMasterNeedNums: Math.max(0, reward.times + 1 - invitees.length),
  }
}
