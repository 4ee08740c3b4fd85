import { request } from '@/utils/request'
import { signed } from './call'

export const myCommon = {
  getSysFile: () => request('sys/file', signed()),
  getRoleinfo: () => request('g/getroleinfo', signed()),
}
