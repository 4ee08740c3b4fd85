import { useGame } from '@/store'

/** Drops waiting full-screen gifts and revealed cards: the next game must not show them. */
const clearWaitingEffects = () => {
  const game = useGame()
  game.clearWaitSvgaGiftList()
  game.clearWaitFullSvgaGiftList()
  game.claerWaitQueryList()
}

/** Empties the game log, so that it is loaded again from its first entry. */
export const clearLog = () => {
  const game = useGame()
  game.setOnceFKill(true)
  game.setOnceFailFKill(true)
  game.setOnceNoticeFKill(true)
  game.clearProcessList()
  game.clearProcessBList()
  game.setLastGameMsgId(0)
}

/** Clears the last game's votes, private messages, notes and skills. Its result and log stay. */
export const clearGame = () => {
  const game = useGame()
  clearWaitingEffects()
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

/** Clears the data of the last room. Call when a room page opens, and after leaving a room. */
export const clearAllStatus = () => {
  const game = useGame()
  game.resetRoom()
  clearWaitingEffects()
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
