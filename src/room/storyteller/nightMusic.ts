import type { RoomMusic } from '@/room/voice/useRoomMusic'
import { useGame } from '@/store'

/** Under the voices of all storyteller games. */
export const nightMusic: RoomMusic = {
  file: '_doc/gameMusic/god_bgm.mp3',
  volume: 80,
  plays: () => useGame().isStart && useGame().currentGameTime === 'night',
}
