/*
 * Handles the pushes that concern the player's account: private messages, prizes, sign-in notices
 * and medals. `accountPushes` maps each event to a handler, which passes the content on to the
 * stores or to the account and chat modules. Prizes and notices go through `whenOk`, while private
 * messages and medals are applied whatever code the frame has.
 */
import { nextTick } from 'vue'
import {
  type BonusNoticeItem,
  type InviteReward,
  type LoginNoticeItem,
  LoginNoticeType,
  received,
} from '@/records'
import { useDialogue, useGame, useUser } from '@/store'
import { ownProfile } from '@/account/profile'
import { receivePrize } from '@/account/prizes'
import { receiveSignInCard } from '@/account/signInCard'
import { refreshChatList } from '@/chat/chatList'
import { type Handlers, whenOk } from './handler'

const showTalk: Handlers['event_talk'] = ({ sender_id, receiver_id, data }) => {
  const self = ownProfile()?.userBase.tolvaneId
  // Ids come as numbers or as text, so both are compared as text: a receiver "5" matches the own
  // id 5.
  if (![`${sender_id}`, `${receiver_id}`].includes(`${self}`)) return
  const dialogue = useDialogue()
  refreshChatList()
  dialogue.setChatList([data].flat())
  // Change `scrollNow` from false to true, so that a watcher would notice each message.
  dialogue.setScrollNow(false)
  // Waits a tick, since a watcher that runs once per tick would see no difference between true and
  // true.
  void nextTick(() => dialogue.setScrollNow(true))
}

const queuePrizes = (rType: BonusNoticeItem['rType']) =>
  whenOk((prizes: readonly BonusNoticeItem[]) => {
    for (const prize of prizes) receivePrize({ ...prize, rType })
  })

const showNotices: Readonly<Record<number, (notices: readonly LoginNoticeItem[]) => void>> = {
  [LoginNoticeType.firstTopUp]: (notices) => useUser().setLoginNoticeConetntTwo(notices),
  [LoginNoticeType.joinGroup]: (notices) => useUser().setLoginNoticeConetntTwo(notices),
  [LoginNoticeType.eventPass]: (notices) => useUser().setLoginNoticeConetntOne(notices),
  [LoginNoticeType.newcomerGroup]: () => useUser().setBieJoinGroup_show(true),
  [LoginNoticeType.signInReward]: ([{ notice_data }]) =>
    receiveSignInCard((notice_data ?? {}) as InviteReward),
}

export const accountPushes: Handlers = {
  event_talk: showTalk,
  BonusNotice: queuePrizes('win'),
  RegBonusNotice: queuePrizes('reg'),
  LoginNotice: whenOk((sent) => {
    const notices = received<readonly LoginNoticeItem[]>(sent)
    // The first notice decides for the whole list. An empty list or an unknown type does nothing.
    showNotices[notices[0]?.notice_type]?.(notices)
  }),
  PushNotice: whenOk((notice) => useUser().setPushNoticeConetnt(notice)),
  MedalNotice(medals) {
    if (Array.isArray(medals)) medals.forEach(useGame().pushWaitMedalArr)
  },
}
