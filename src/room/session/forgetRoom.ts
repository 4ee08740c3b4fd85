import { useGame } from '@/store'

/** Drops what is still on its way to the screen: it must not show in the next room. */
export const forgetShows = () => {
  const game = useGame()
  game.clearWatiDanMuList()
  game.clearWatiGiftList()
  game.clearWaitSvgaGiftList()
  game.clearWaitFullSvgaGiftList()
  game.claerWaitQueryList()
  game.clearWaitPlayAudio()
  game.resetFields('overDanMuIdList', 'overGiftIdList', 'overSvgaGiftIdList', 'overQueryIdList')
  game.free('isSvgaLock')
  game.free('isFullSvgaLock')
}

/**
 * What a storyteller, party or card room leaves behind when its page closes: nothing, unless the
 * room goes on in the bubble.
 */
export const forgetRoom = () => {
  const game = useGame()
  if (game.hangRoomBool) return
  forgetShows()
  game.clearProcessBList()
  game.resetFields(
    'haveMatchRoomData',
    'newGameId',
    'bolKickOut',
    'isBanned',
    'voteRecordList',
    'onceGameChat',
    'gameChatPlayerList',
    'localChatData',
    'currentTalkType',
    'currentReceiverId',
  )
  game.setGameStatus('')
  game.setShareHousePeople(false)
  game.setVideo(false)
}
