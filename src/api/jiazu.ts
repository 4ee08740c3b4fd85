/** Calls for families. */
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const jiazu = {
  create: (p: Fields<'uId' | 'family_name' | 'family_desc' | 'family_image'>) =>
    request('family/create', signed(p)),
  familylist: (p: Fields<'uId' | 'page' | 'pageNum' | 'keyword'>) =>
    request('family/familylist', signed(p)),
  familyinfo: (p: Fields<'uId' | 'family_id'>) => request('family/familyinfo', signed(p)),
  join: (p: Fields<'uId' | 'family_id'>) => request('family/join', signed(p)),
  waitexamine: (p: Fields<'uId' | 'family_id' | 'page'>) =>
    request('family/waitexamine', signed(p)),
  examine: (p: Fields<'uId' | 'examine_status' | 'examine_ids'>) =>
    request('family/examine', signed(p)),
  memberlist: (p: Fields<'uId' | 'family_id' | 'page'>) => request('family/memberlist', signed(p)),
  detachment: (p: Fields<'uId' | 'user_ids' | 'family_id'>) =>
    request('family/detachment', signed(p)),
  commission: (p: Fields<'uId' | 'yUId' | 'family_id'>) => request('family/commission', signed(p)),
  signin: (p: Fields<'uId' | 'family_id'>) => request('family/signin', signed(p)),
  refuel: (p: Fields<'uId' | 'count' | 'family_id'>) => request('family/refuel', signed(p)),
  ranklist: (p: Fields<'uId' | 'family_id' | 'time_type' | 'page'>) =>
    request('family/ranklist', signed(p)),
  taskfamilydailylist: (p: Fields<'uId' | 'family_id'>) =>
    request('task/taskfamilydailylist', signed(p)),
  update: (
    p: Fields<
      | 'uId'
      | 'family_id'
      | 'family_name'
      | 'family_desc'
      | 'family_image'
      | 'is_examine'
      | 'auto_invite'
      | 'elder_limit_level'
    >,
  ) => request('family/update', signed(p)),
}
