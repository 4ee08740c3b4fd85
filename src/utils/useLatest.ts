import { onScopeDispose } from 'vue'

/**
 * Checks whether a reply is still needed: no later request was sent, the subject (`about`) is the
 * same, and the component still exists.
 *
 *     const markLatest = useLatest(() => game.gameId)
 *     const isWanted = markLatest()
 *     const reply = await request()
 *     if (!isWanted()) return
 *
 * `markLatest()` without a new request only drops pending replies.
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
