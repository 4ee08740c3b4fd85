/** Calls for families, the players' clubs. */
import { requestReward } from '@/server/once'
import { requestChange, request } from '@/server/request'
import { type Own, own, signed } from './call'

/**
 * Every call here adds both `sig` and the account key to the caller's object, which therefore
 * shouldn't be shared between accounts.
 */
export const jiazu = {
  // A caller may supply its own `requestId` here, as in `refuel`.
  create: (p: Own<'family_name' | 'family_desc' | 'family_image', 'requestId'>) =>
    requestChange('family/create', own(signed(p))),
  familylist: (p: Own<'page' | 'pageNum', 'keyword'>) =>
    request('family/familylist', own(signed(p))),
  familyinfo: (p: Own<'family_id'>) => request('family/familyinfo', own(signed(p))),
  join: (p: Own<'family_id'>) => requestChange('family/join', own(signed(p))),
  waitexamine: (p: Own<'family_id' | 'page'>) => request('family/waitexamine', own(signed(p))),
  examine: (p: Own<'examine_status' | 'examine_ids'>) =>
    requestChange('family/examine', own(signed(p))),
  memberlist: (p: Own<'family_id' | 'page'>) => request('family/memberlist', own(signed(p))),
  detachment: (p: Own<'user_ids' | 'family_id'>) =>
    requestChange('family/detachment', own(signed(p))),
  commission: (p: Own<'yUId' | 'family_id'>) => requestChange('family/commission', own(signed(p))),
  // The daily check-in earns a reward, so it uses `requestReward`: if the reply is lost, the next
  // try carries the same `requestId`, and a new one is used only after a reply.
  signin: (p: Own<'family_id'>) => requestReward('family/signin', own(signed(p))),
  refuel: (p: Own<'count' | 'family_id', 'requestId'>) =>
    requestChange('family/refuel', own(signed(p))),
  ranklist: (p: Own<'family_id' | 'time_type' | 'page'>) =>
    request('family/ranklist', own(signed(p))),
  taskfamilydailylist: (p: Own<'family_id'>) => request('task/taskfamilydailylist', own(signed(p))),
  // All seven fields are required, so a caller that changes one setting must also pass the current
  // values of the others.
  update: (
    p: Own<
      | 'family_id'
      | 'family_name'
      | 'family_desc'
      | 'family_image'
      | 'is_examine'
      | 'auto_invite'
      | 'elder_limit_level'
    >,
  ) => requestChange('family/update', own(signed(p))),
}
