/** Calls for data that all players share: the list of files, and the storyteller games' roles. */
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const myCommon = {
  getSysFile: () => request('sys/file', signed()),
  getRoleinfo: (p: Fields<'type'>) => request('g/getroleinfo', signed(p)),
}
