import { onScopeDispose } from 'vue'

/**
 * Tells whether an answer is still wanted: nobody has asked anew since, what it is about is the same,
 * and whoever asked is still there.
 *
 *     const ask = useLatest(() => game.gameId)
 *     const isWanted = ask()
 *     const reply = await request()
 *     if (!isWanted()) return
 *
 * Asking without a request drops the answers that are on their way.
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
