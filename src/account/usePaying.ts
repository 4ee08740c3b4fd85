import { loadMoney } from './inquire'
import { diamonds } from './profile'
import { useBusy } from '@/utils/useBusy'

/**
 * Like `useBusy`, for what costs something. After a lost answer nobody knows whether it was paid:
 * `reload` asks, and a tap before it has come only asks again. It rejects without an answer. Where
 * diamonds have gone, `paid` does what follows a success.
 */
export const usePaying = <Args extends unknown[]>(
  step: (...args: Args) => Promise<unknown>,
  reload: () => Promise<unknown> = loadMoney,
  paid?: (...args: Args) => unknown,
) => {
  /** Settles what became of a lost answer; true when it was paid. */
  let settle: (() => Promise<boolean>) | undefined
  return useBusy(async (...args: Args) => {
    if (settle) return settle()
    try {
      await step(...args)
    } catch (failure) {
      const before = diamonds()
      settle = async () => {
        await reload()
        settle = undefined
        if (!paid || diamonds() >= before) return false
        paid(...args)
        return true
      }
      if (!(await settle().catch(() => false))) throw failure
    }
  })
}
