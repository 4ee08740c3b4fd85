import { onScopeDispose } from 'vue'

/**
 * Tells whether an answer is still wanted: nobody has asked anew since, what it is about is the same,
 * and whoever asked is still there.
 *
 *     const dropEarlier = useLatest(() => game.gameId)
 *     const isWanted = dropEarlier()
 *     const reply = await request()
 *     if (!isWanted()) return
 *
 * `dropEarlier()` without a new request only drops the pending replies.
 */
export const useLatest = (about: () => unknown = () => undefined) => {
  let latest = 0
  let gone = false
  onScopeDispose(() => (gone = true))
  return () => {
    const own = ++latest
    const subject = about()
    return () => !gone && own === latest && Object.is(subject, about())
  }
}
