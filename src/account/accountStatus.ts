import { $API } from '@/api'
import { storage } from '@/kit'
import { isAccepted, isSet, type SyncStatus } from '@/records'

const keepFlags = (status: SyncStatus) => {
  storage.set('payAttackStatus', status.payAttackStatus)
  storage.set('realNameStatus', status.realNameStatus)
  storage.set('canFillInviteCodeStatus', status.canFillInviteCodeStatus)
  storage.set('youngStatus', Number(status.youngStatus) ? `${status.youngStatus}` : '2')
  storage.set('needTutorial', isSet(status.newUserStatus))
  storage.set('canChangeSex', isSet(status.canUpdateSexStatus))
}

export const hasRealName = () => Number(storage.get('realNameStatus')) === 1

/**
 * Loads the state of the account and stores its flags for other pages. Resolves with undefined if
 * the server refuses; rejects if no reply arrives.
 */
export const syncStatus = async (): Promise<SyncStatus | undefined> => {
  const reply = await $API.game.checkStartGame({
    deviceId: storage.get('deviceId'),
  })
  if (!isAccepted(reply)) return
  keepFlags(reply)
  return reply
}
