import { watch } from 'vue'

/**
 * Works off a queue of the store, one item at a time: `begin` gets the next one, which leaves the
 * queue when it calls `done`.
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
      // The queue may have been emptied meanwhile, and filled anew.
      if (waiting()[0] === item) shift()
      else next()
    })
  }
  watch(waiting, next, { immediate: true })
}
