import { toast } from '@/kit'
import { useGame } from '@/store'

export const isHost = () => useGame().gameSelf?.isHost === 1

/** Wraps an action that only the host may carry out. Other players get a toast instead. */
export const hostOnly = (action: () => void) => () =>
  isHost() ? action() : toast('只有房主可以更改房间配置')
