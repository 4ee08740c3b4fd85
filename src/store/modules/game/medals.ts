import { shallowRef } from 'vue'
import { storage } from '@/kit'
import type { MedalNoticeItem } from '@/records'
import { persisted } from '../../fields'

const isList = <T>(stored: unknown): stored is readonly T[] => Array.isArray(stored)

/** A medal without an id could never leave the queue. */
const areMedals = (stored: unknown): stored is readonly MedalNoticeItem[] =>
  isList<MedalNoticeItem>(stored) && stored.every((medal) => medal?.id)

/** Medals waiting to be shown, and the ids of shown ones that the server has not been told of. */
export const medalQueue = () => {
  const waiting = persisted('waitMedalArr', areMedals, [])
  const shownIds = persisted('overMedalArr', isList, [])
  const shown = shallowRef<MedalNoticeItem | null>(null)
  const setShown = (medal: MedalNoticeItem | null) => void (shown.value = medal)
  const wasShown = ({ id }: MedalNoticeItem) => shownIds.field.value.includes(`${id}`)
  const addShownId = (id: number | string) => {
    if (!shownIds.field.value.includes(`${id}`)) shownIds.set([...shownIds.field.value, `${id}`])
  }
  return {
    /** Medals outlive a sign-out, but another player gets none of them. */
    keepMedalsOf(player: number) {
      const owner = storage.get('medalOwner')
      if (owner === player) return
      if (owner) {
        waiting.set([])
        shownIds.set([])
      }
      storage.set('medalOwner', player)
    },
    waitMedalArr: waiting.field,
    overMedalArr: shownIds.field,
    setWaitMedalArr: waiting.set,
    setOverMedalArr: shownIds.set,
    pushWaitMedalArr(item: MedalNoticeItem) {
      const unseen = [shown.value, ...waiting.field.value]
      const known = wasShown(item) || unseen.some((medal) => medal?.id === item.id)
      if (item.id && !known) waiting.set([...waiting.field.value, item])
    },
    shiftWaitMedalArr: () => waiting.set(waiting.field.value.slice(1)),
    pushOverMedalArr: addShownId,
    shiftOverMedalArr: () => shownIds.set(shownIds.field.value.slice(1)),
    /** The medal on the screen; it has left the queue, so that no restart shows it again. */
    shownMedal: shown,
    /** Takes the next medal for the screen, unless one is there. False when there is none. */
    showNextMedal(): boolean {
      if (shown.value) return true
      const next = waiting.field.value.findIndex((medal) => !wasShown(medal))
      const medal = waiting.field.value[next]
      if (waiting.field.value.length) waiting.set(medal ? waiting.field.value.slice(next + 1) : [])
      if (medal) addShownId(medal.id)
      setShown(medal ?? null)
      return !!medal
    },
    putMedalAway: () => setShown(null),
    /** Drops the id that the server accepted, wherever it stands by now. */
    dropOverMedal: (id: string) =>
      shownIds.set(shownIds.field.value.filter((other) => other !== id)),
  }
}
