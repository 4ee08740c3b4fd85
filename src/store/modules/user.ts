import { defineStore } from 'pinia'
import type { BonusNoticeItem, InviteReward, LoginNoticeItem, PushNotice } from '@/records'
import { countdown } from '../countdown'
import { events, fields, queue } from '../fields'

/** State of the signed-in player that several pages share, apart from the stored profile. */
export const useUser = defineStore('user', () => {
  const state = fields({
    /** Whether a page is showing a prize: the pop-ups of other pages must wait. */
    prizesLock: false,
    bieJoinGroup_show: false,
  })
  /** Notices are events, so that watchers run even if the same notice arrives again. */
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
    /** Call when the player signs out: resets all but the countdown for SMS codes. */
    forget() {
      state.reset()
      notices.reset()
      prizes.clear()
    },
    winningPrizesList: prizes.list,
    /**
     * Queues a prize, except in two cases. A prize without an id can't be claimed, and would block
     * the queue. A prize that already waits may arrive again with each new connection.
     */
    pushWinningPrizesList(prize: BonusNoticeItem) {
      const waits = prizes.list.value.some(
        ({ id, rType }) => id === prize.id && rType === prize.rType,
      )
      if (prize.id && !waits) prizes.push(prize)
    },
    shiftWinningPrizesList: prizes.shift,
    /** Seconds until the sign-in pages can send another SMS code to the same phone number. */
    countDownTime: smsCountdown.left,
    setDownTimer(seconds: number) {
      if (seconds > 0) smsCountdown.start(seconds)
      else smsCountdown.stop()
    },
  }
})
