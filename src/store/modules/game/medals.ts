import { shallowRef } from 'vue'
import { storage } from '@/kit'
import type { MedalNoticeItem } from '@/records'
import { persisted } from '../../fields'

const isList = <T>(stored: unknown): stored is readonly T[] => Array.isArray(stored)

/** Checks for a list of medals with ids: without its id, a medal can't be reported as shown. */
const areMedals = (stored: unknown): stored is readonly MedalNoticeItem[] =>
  isList<MedalNoticeItem>(stored) && stored.every((medal) => medal?.id)

/** Medals that wait to be shown, and ids of shown medals that must still be reported. */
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
    /** Call after each sign-in: medals outlast a sign-out, but another player must not get them. */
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
    /** Medal that is shown now. It has left the queue, so that a restart doesn't show it again. */
    shownMedal: shown,
    /** Shows the next medal, unless one is already shown. Returns false if there is none. */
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
    /** Removes an id that the server has accepted, wherever it is in the list now. */
    dropOverMedal: (id: string) =>
      shownIds.set(shownIds.field.value.filter((other) => other !== id)),
  }
}
