import { loadMoney } from '@/account/inquire'
import { useBusy } from './useBusy'

/**
 * Like `useBusy`, for what costs something. After a lost answer nobody knows whether it was paid:
 * `reload` shows that first, and a tap before it has come only asks again. It rejects without an
 * answer.
 */
export const usePaying = <Args extends unknown[]>(
  step: (...args: Args) => Promise<unknown>,
  reload: () => Promise<unknown> = loadMoney,
) => {
  let isUnsure = false
  const makeSure = async () => {
    await reload()
    isUnsure = false
  }
  return useBusy(async (...args: Args) => {
    if (isUnsure) return makeSure()
    try {
      await step(...args)
    } catch (failure) {
      isUnsure = true
      makeSure().catch(() => {})
      throw failure
    }
  })
}
