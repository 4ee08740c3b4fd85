import type { RoomMusic } from '@/room/voice/useRoomMusic'
import { useGame } from '@/store'

/** Background music at night in all storyteller games. */
export const nightMusic: RoomMusic = {
  file: '_doc/gameMusic/god_bgm.mp3',
  volume: 80,
  plays: () => useGame().isStart && useGame().currentGameTime === 'night',
}
