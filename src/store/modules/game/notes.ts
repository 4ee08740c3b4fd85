/*
 * Keeps two lists in memory, both indexed by seat number: plain role numbers in `userTagUserList`,
 * and objects with a role and marks in `gameBPlayerTag`. Both are shallow refs, which notice only
 * a new value, so each edit builds a new list instead of changing an element. Edits of a single
 * seat in the second list go through `change`, which ignores seats that the list doesn't have.
 */
import { shallowRef } from 'vue'
import { write } from '../../fields'
import { noGuesses } from './state'
import type { StorytellerSeatNote } from './types'

const seats = 12
const emptyNote: StorytellerSeatNote = { roleId: 0, state: '000000000' }
/**
 * All seats share one `emptyNote` object, which works only because edits copy a note and never
 * write to it.
 */
const emptyNotes = () => Array.from({ length: seats }, () => emptyNote)

/**
 * An index outside the list gives an equal copy, so a guess for such a seat changes nothing.
 */
const replaceAt = <T>(list: readonly T[], index: number, item: T) =>
  list.map((old, i) => (i === index ? item : old))

/** The player's private notes about seats: guessed roles and marks. Servers never get them. */
export const seatNotes = () => {
  const userTagUserList = shallowRef(noGuesses)
  const gameBPlayerTag = shallowRef<readonly StorytellerSeatNote[]>(emptyNotes())

  const change = (seqId: unknown, edit: (note: StorytellerSeatNote) => StorytellerSeatNote) => {
    const seat = Number(seqId)
    const note = gameBPlayerTag.value[seat]
    if (note) gameBPlayerTag.value = replaceAt(gameBPlayerTag.value, seat, edit(note))
  }
  const changeOneOrAll = (
    seqId: number | undefined,
    edit: (note: StorytellerSeatNote) => StorytellerSeatNote,
  ) => {
    if (seqId === undefined) gameBPlayerTag.value = gameBPlayerTag.value.map(edit)
    else change(seqId, edit)
  }

  return {
    userTagUserList,
    gameBPlayerTag,

    /** Notes a guess like "3-4" (seat 3, role 4). The same guess again removes it. */
    setUserTagUserList(guess: string) {
      const [seat, role] = guess.split('-').map(Number)
      const list = userTagUserList.value
      userTagUserList.value = replaceAt(list, seat, list[seat] === role ? 0 : role)
    },
    clearUserTagUserListItem(seat: number) {
      if (userTagUserList.value[seat])
        userTagUserList.value = replaceAt(userTagUserList.value, seat, 0)
    },
    resetUserTagUserList: () => void (userTagUserList.value = noGuesses),

    setGameBPlayerRoleTag({ seqId, roleId }: { seqId: number; roleId: number }) {
      if (roleId < 1 || roleId > 22) return
      // 0 stands for no guess: choosing role 5 twice in a row ends with 0.
      change(seqId, (note) => ({ ...note, roleId: note.roleId === roleId ? 0 : roleId }))
    },
    clearGameBPlayerRoleTag: (seqId?: number) =>
      changeOneOrAll(seqId, (note) => ({ ...note, roleId: 0 })),

    /** Sets the mark to `st`, or inverts it if `st` is neither 0 nor 1. */
    setGameBPlayerStateTag({
      seqId,
      index,
      st,
    }: {
      seqId: number
      index: number
      st?: number | string
    }) {
      // A mark past index 8 would lengthen the string. The negated form also rejects NaN, which
      // fails both comparisons.
      if (!(index >= 0 && index <= 8)) return
      change(seqId, (note) => {
        const marks = [...note.state]
        const given = `${st ?? ''}`
        // Without `st`, index 2 turns "000000000" into "001000000", and a second call turns it
        // back.
        marks[index] = given === '0' || given === '1' ? given : marks[index] === '1' ? '0' : '1'
        return { ...note, state: marks.join('') }
      })
    },
    clearGameBPlayerStateTag: (seat?: { seqId: number }) =>
      changeOneOrAll(seat?.seqId, (note) => ({ ...note, state: emptyNote.state })),
    clearGameBPlayerTag: () => write(gameBPlayerTag, emptyNotes()),
  }
}
