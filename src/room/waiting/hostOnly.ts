import { toast } from '@/kit'
import { useGame } from '@/store'

export const isHost = () => useGame().gameSelf?.isHost === 1

/** An action of the host; anybody else is told so. */
export const hostOnly = (action: () => void) => () =>
  isHost() ? action() : toast('只有房主可以更改房间配置')
