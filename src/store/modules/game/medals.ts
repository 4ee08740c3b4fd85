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
  const wait = persisted('waitMedalArr', areMedals, [])
  const over = persisted('overMedalArr', isList, [])
  const shown = shallowRef<MedalNoticeItem | null>(null)
  const setShown = (medal: MedalNoticeItem | null) => void (shown.value = medal)
  const isOver = ({ id }: MedalNoticeItem) => over.field.value.includes(`${id}`)
  const pushOver = (id: number | string) => {
    if (!over.field.value.includes(`${id}`)) over.set([...over.field.value, `${id}`])
  }
  return {
    /** Medals outlive a sign-out, but another player gets none of them. */
    keepMedalsOf(player: number) {
      const owner = storage.get('medalOwner')
      if (owner === player) return
      if (owner) {
        wait.set([])
        over.set([])
      }
      storage.set('medalOwner', player)
    },
    waitMedalArr: wait.field,
    overMedalArr: over.field,
    setWaitMedalArr: wait.set,
    setOverMedalArr: over.set,
    pushWaitMedalArr(item: MedalNoticeItem) {
      const waiting = [shown.value, ...wait.field.value]
      const known = isOver(item) || waiting.some((medal) => medal?.id === item.id)
      if (item.id && !known) wait.set([...wait.field.value, item])
    },
    shiftWaitMedalArr: () => wait.set(wait.field.value.slice(1)),
    pushOverMedalArr: pushOver,
    shiftOverMedalArr: () => over.set(over.field.value.slice(1)),
    /** The medal on the screen; it has left the queue, so that no restart shows it again. */
    shownMedal: shown,
    /** Takes the next medal for the screen, unless one is there. False when there is none. */
    showNextMedal(): boolean {
      if (shown.value) return true
      const next = wait.field.value.findIndex((medal) => !isOver(medal))
      const medal = wait.field.value[next]
      if (wait.field.value.length) wait.set(medal ? wait.field.value.slice(next + 1) : [])
      if (medal) pushOver(medal.id)
      setShown(medal ?? null)
      return !!medal
    },
    putMedalAway: () => setShown(null),
    /** Drops the id that the server accepted, wherever it stands by now. */
    dropOverMedal: (id: string) => over.set(over.field.value.filter((other) => other !== id)),
  }
}
