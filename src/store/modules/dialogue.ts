import { defineStore } from 'pinia'
import { storage } from '@/kit'
import type { ChatMessage, GiftCatalogItem, TalkItem } from '@/records'
import { events, fields } from '../fields'

/** What the door to the rooms asks a player who wants to enter one. */
export interface EntryPrompt {
  readonly about: 'realnameShow' | 'checkoutTip'
  /** Whether the page that asks is on top. */
  readonly isOnTop: () => boolean
  /** Follows when the player agrees. */
  readonly goOn?: () => unknown
}

/**
 * Private chat, the gift catalogue, teen-mode limits, the door to the rooms and the progress of
 * updates.
 */
export const useDialogue = defineStore('dialogue', () => {
  const own = fields({
    records: [] as readonly TalkItem[],
    /** False once the server reported that today's play time in teen mode is over. */
    young: true,
    chenmiShow: false,
    /** Turns true when a private message comes. */
    scrollNow: false,
    scrollNow1: false,
  })
  const pushed = events({
    /** Private messages that have just come, of whatever conversation. */
    chatList: [] as readonly ChatMessage[],
    entryPrompt: undefined as EntryPrompt | undefined,
  })
  const { refs, setters } = fields({
    giftLists: [] as readonly GiftCatalogItem[],
    movable: { x: 400, y: 800 },
    updateLock: false,
    showUpdateProgress: false,
    showFileProgress: false,
    upgradeNotice: [] as readonly string[],
    updateProgressTotal: 0,
    updateProgressCurrent: 0,
    updateFileCurrent: 0,
  })
  return {
    ...own.refs,
    ...own.setters,
    ...pushed.refs,
    ...pushed.setters,
    ...refs,
    ...setters,
    /** The account has gone. */
    forget() {
      own.reset()
      pushed.reset()
    },
    UPDATE_DIALOGUE: own.setters.setRecords,
    UPDATE_GIFT: setters.setGiftLists,
    setUpdateLock(locked: boolean) {
      storage.set('updateLock', locked)
      setters.setUpdateLock(locked)
    },
  }
})
