/** Calls for the list of files and the storyteller games' roles, which all players share. */
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const myCommon = {
  getSysFile: () => request('sys/file', signed()),
  getRoleinfo: (p: Fields<'type'>) => request('g/getroleinfo', signed(p)),
}
