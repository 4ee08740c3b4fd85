import { defineStore } from 'pinia'
import { storage } from '@/kit'
import type { ChatMessage, GiftCatalogItem, TalkItem } from '@/records'
import { events, fields } from '../fields'

/** A question that the player must answer before entering a room. */
export interface RoomEntryPrompt {
  readonly about: 'realnameShow' | 'checkoutTip'
  /** Whether the page that asks the question is on top. */
  readonly isOnTop: () => boolean
  /** Called when the player agrees. */
  readonly goOn?: () => unknown
}

/**
 * Private chats, gifts, limits of teen mode, questions before entering a room, and the progress of
 * updates.
 */
export const useDialogue = defineStore('dialogue', () => {
  const own = fields({
    records: [] as readonly TalkItem[],
    /** False while today's play time in teen mode is used up, according to the server. */
    young: true,
    chenmiShow: false,
    /** Set to true when a private message arrives. No component reads it. */
    scrollNow: false,
    scrollNow1: false,
  })
  const pushed = events({
    /** Private messages that have just arrived, from any conversation of the player. */
    chatList: [] as readonly ChatMessage[],
    entryPrompt: undefined as RoomEntryPrompt | undefined,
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
    /** Call when the player signs out: resets what belongs to the account. */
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
