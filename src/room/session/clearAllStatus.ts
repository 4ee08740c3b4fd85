import { useGame } from '@/store'

/** Drops what is still on its way to the screen: it must not show in the next game. */
const clearDisplayQueues = () => {
  const game = useGame()
  game.clearWaitSvgaGiftList()
  game.clearWaitFullSvgaGiftList()
  game.claerWaitQueryList()
}

/** The log of a game counts from its beginning. */
export const clearLog = () => {
  const game = useGame()
  game.setOnceFKill(true)
  game.setOnceFailFKill(true)
  game.setOnceNoticeFKill(true)
  game.clearProcessList()
  game.clearProcessBList()
  game.setLastGameMsgId(0)
}

/** What belongs to one game, when the room goes on with its next. The last result still shows. */
export const clearGame = () => {
  const game = useGame()
  clearDisplayQueues()
  game.clearShareOverList()
  game.resetFields(
    'lastMsgId',
    'pushedMsgIds',
    'voteRecordList',
    'selVotePlayer',
    'showVoteModal',
    'onceGameChat',
    'gameChatPlayerList',
    'localChatData',
    'currentTalkType',
    'currentReceiverId',
    'selectRoleConf',
    'roundNightDieSeqId',
    'characterSkillShow',
    'roleInfo',
    'skillSelection',
    'selectCharacter',
    'btnSkillShow',
    'magicTome',
  )
  game.resetUserTagUserList()
  game.clearGameBPlayerTag()
}

/** Forgets the last room: with every room page that opens, and with one that closes for good. */
export const clearAllStatus = () => {
  const game = useGame()
  game.resetRoom()
  clearDisplayQueues()
  clearLog()
  game.clearWatiDanMuList()
  game.clearWatiGiftList()
  game.clearWaitPlayAudio()
  game.clearShareOverList()
  game.setStart(false)
  game.setGameTime(false)
  game.setShareHousePeople(false)
  game.setVoteCountDownTime(-1)
  game.setTipB('游戏即将开始，请准备')
  game.setOfflinePlayer([])
  game.free('msgLock')
  game.free('gameMsgLock')
  game.free('isSvgaLock')
  game.free('isFullSvgaLock')
}
