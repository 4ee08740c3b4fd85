import type { FileTableReply } from '@/records'
import { request } from '@/utils/request'
import { signed } from './call'

export const myCommon = {
  getSysFile: () => request<FileTableReply>('sys/file', signed()),
  getRoleinfo: () => request('g/getroleinfo', signed()),
}
