/** Calls for files and scripts that everybody gets. */
import type { FileTableReply, ScriptConfig } from '@/records'
import { request } from '@/server/request'
import { type Fields, signed } from './call'

export const myCommon = {
  getSysFile: () => request<FileTableReply>('sys/file', signed()),
  getRoleinfo: (p: Fields<'type'>) => request<ScriptConfig>('g/getroleinfo', signed(p)),
}
