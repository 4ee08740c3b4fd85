/** Calls for files and scripts that are the same for all players. */
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const myCommon = {
  getSysFile: () => request('sys/file', signed()),
  getRoleinfo: (p: Fields<'type'>) => request('g/getroleinfo', signed(p)),
}
