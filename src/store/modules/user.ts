import { defineStore } from 'pinia'
import type { BonusNoticeItem, InviteReward, LoginNoticeItem, PushNotice } from '@/records'
import { countdown } from '../countdown'
import { events, fields, queue } from '../fields'

/** What the screens share about the signed-in player besides the stored profile. */
export const useUser = defineStore('user', () => {
  const state = fields({
    /** True while the prize pop-up shows one item. */
    prizesLock: false,
    bieJoinGroup_show: false,
  })
  /** The same notice may come again. */
  const notices = events({
    LoginNoticeConetntOne: [] as readonly LoginNoticeItem[],
    LoginNoticeConetntTwo: [] as readonly LoginNoticeItem[],
    PushNoticeConetnt: null as PushNotice | null,
    invitecodeRes: {} as Partial<InviteReward>,
  })
  const prizes = queue<BonusNoticeItem>()
  const smsCountdown = countdown()

  return {
    ...state.refs,
    ...state.setters,
    ...notices.refs,
    ...notices.setters,
    /** The account has gone; a wait for an SMS code goes on. */
    forget() {
      state.reset()
      notices.reset()
      prizes.clear()
    },
    winningPrizesList: prizes.list,
    /**
     * A prize without an id cannot be claimed, and would keep the others waiting. One that waits
     * already may come again with each new connection.
     */
    pushWinningPrizesList(prize: BonusNoticeItem) {
      const waits = prizes.list.value.some(
        ({ id, rType }) => id === prize.id && rType === prize.rType,
      )
      if (prize.id && !waits) prizes.push(prize)
    },
    shiftWinningPrizesList: prizes.shift,
    /** Seconds until another SMS code may be asked for; one count serves all pages. */
    countDownTime: smsCountdown.left,
    setDownTimer(seconds: number) {
      if (seconds > 0) smsCountdown.start(seconds)
      else smsCountdown.stop()
    },
  }
})
