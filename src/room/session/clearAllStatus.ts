import { useGame } from '@/store'

/** Forgets the last room: what the storyteller, party and card rooms do when they open. */
export const clearAllStatus = () => {
  const game = useGame()
  game.resetFields(
    'zType',
    'zroom',
    'roomPlayerNum',
    'lockIndex',
    'lockSeats',
    'isPrivate',
    'gameSelf',
    'gameUserList',
    'gameUserSList',
    'hostUserObjet',
    'storyPlayer',
    'isStoryteller',
    'bolSpectator',
    'spectatorNum',
    'bolKickOut',
    'round',
    'currentRound',
    'statusData',
    'videoSeqId',
    'isHistoryRequested',
    'lastProduceCount',
    'curRoundLuckCard',
    'queryListMsg',
    'lastGameMsgId',
    'overDanMuIdList',
    'overQueryIdList',
    'overGiftIdList',
    'overSvgaGiftIdList',
    'inEngineRoom',
  )
  game.setGameStatus('')
  game.setStart(false)
  game.setVoteCountDownTime(-1)
  game.setTipB('游戏即将开始，请准备')
  game.setOfflinePlayer([])
  game.resetUserTagUserList()
  game.clearProcessBList()
  game.setOnceDanMu(true)
  game.setOnceGift(true)
  game.setOnceQuery(true)
  game.free('msgLock')
  game.free('gameMsgLock')
}
