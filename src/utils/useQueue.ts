import { watch } from 'vue'

/**
 * Handles the items in a queue of the store one after another. `begin` gets the next item, and
 * calls `done` to remove it from the queue.
 */
export const useQueue = <Item>(
  waiting: () => readonly Item[],
  shift: () => void,
  begin: (item: Item, done: () => void) => void,
) => {
  let isBusy = false
  const next = () => {
    const [item] = waiting()
    if (!item || isBusy) return
    isBusy = true
    begin(item, () => {
      isBusy = false
      // Remove only this item: the queue may have been emptied and filled again.
      if (waiting()[0] === item) shift()
      else next()
    })
  }
  watch(waiting, next, { immediate: true })
}
