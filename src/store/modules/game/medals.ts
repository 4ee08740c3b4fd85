import type { MedalNoticeItem } from '@/records'
import { persisted } from '../../fields'

const isList = <T>(stored: unknown): stored is readonly T[] => Array.isArray(stored)

/** A medal without an id could never leave the queue. */
const areMedals = (stored: unknown): stored is readonly MedalNoticeItem[] =>
  isList<MedalNoticeItem>(stored) && stored.every((medal) => medal?.id)

/** Medals waiting to be shown, and the ids of shown ones that the server has not been told of. */
export const medalQueue = () => {
  const wait = persisted<readonly MedalNoticeItem[]>('waitMedalArr', areMedals, [])
  const over = persisted<readonly string[]>('overMedalArr', isList, [])
  return {
    waitMedalArr: wait.field,
    overMedalArr: over.field,
    setWaitMedalArr: wait.set,
    setOverMedalArr: over.set,
    pushWaitMedalArr(item: MedalNoticeItem) {
      const known =
        over.field.value.includes(`${item.id}`) || wait.field.value.some(({ id }) => id === item.id)
      if (item.id && !known) wait.set([...wait.field.value, item])
    },
    shiftWaitMedalArr: () => wait.set(wait.field.value.slice(1)),
    pushOverMedalArr(id: number | string) {
      if (!over.field.value.includes(`${id}`)) over.set([...over.field.value, `${id}`])
    },
    shiftOverMedalArr: () => over.set(over.field.value.slice(1)),
    /** Drops the id that the server accepted, wherever it stands by now. */
    dropOverMedal: (id: string) => over.set(over.field.value.filter((other) => other !== id)),
  }
}
