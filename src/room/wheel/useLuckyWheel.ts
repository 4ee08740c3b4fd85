import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { $API, report } from '@/api'
import { diamonds } from '@/account/means'
import { pay } from '@/account/paying'
import { handlePurchase } from '@/payment/purchase'
import { toast, useIsOnTop } from '@/kit'
import { isAccepted, type WheelPrize, type WheelReply, type WheelWinner } from '@/records'
import { useDelay, useSheetCountdown } from '@/utils/timers'
import { useLatest } from '@/utils/useLatest'
import { useBusy } from '@/utils/useBusy'
import { ticketPrice, wheelTurnTo } from './luckyWheel'

const toastPrizesInBag = () => toast('抽奖成功，奖品已放入礼物背包')
const stopped = { degrees: 0, duration: 0 }
/** Time to look at the stopped wheel before the prizes cover it, or to read the toast, in ms. */
const pause = 1000

/** The state of the lucky wheel, and its draws. */
export const useLuckyWheel = () => {
  const { left: burstLeft, start: startBurst, stop: stopBurst } = useSheetCountdown(() => {})
  const luck = ref(0)
  const winners = shallowRef<readonly WheelWinner[]>([])
  /** At most three prizes of the last draw, set when the wheel has stopped. */
  const won = shallowRef<readonly WheelPrize[]>()
  const spin = shallowRef(stopped)
  const landing = useDelay()
  const markLatest = useLatest()
  let isOpen = false

  const takeLuck = ({ rampageEndSec, curRampagePoint }: Partial<WheelReply>) => {
    startBurst(rampageEndSec ?? 0)
    luck.value = curRampagePoint ?? 0
  }

  const spinFor = (prizes: readonly WheelPrize[]) => {
    spin.value = wheelTurnTo(prizes[0].id)
    landing.start(spin.value.duration + pause, () => {
      won.value = prizes.slice(0, 3)
      spin.value = stopped
    })
  }

  const reset = () => {
    // The player has paid for these prizes, but won't see them: say that they are in the bag.
    if (spin.value !== stopped) toastPrizesInBag()
    isOpen = false
    markLatest()
    landing.cancel()
    stopBurst()
    spin.value = stopped
    won.value = undefined
  }

  // Reset the wheel here, too: the room may close without closing its panels.
  onScopeDispose(reset)

  const isHere = useIsOnTop()
  const { busy, run: draw } = useBusy(async (nums: number): Promise<void> => {
    const reply = await pay({
      what: `wheel ${nums}`,
      means: diamonds(nums * ticketPrice),
      send: (requestId) => $API.game.lottery({ raffle_nums: nums, requestId }),
      whereToCheck: '余额和礼物背包',
      onLateSuccess: toastPrizesInBag,
    })
    if (!reply) return
    const isPaid = handlePurchase(reply, {
      isHere,
      retry: () => draw(nums),
      event: '转盘-余额不足-进入充值',
      fallback: () => toast(reply.error.usermsg || '抽奖失败'),
    })
    if (!isPaid) return
    report('大转盘-抽奖', { nums })
    // A lost reply doesn't contain the prizes, and a closed wheel can't show them.
    if (reply.isLost || !isOpen) {
      toastPrizesInBag()
      // Stay busy while the player reads the toast: a further tap would buy another draw.
      return reply.isLost && new Promise((resolve) => setTimeout(resolve, pause))
    }
    takeLuck(reply)
    if (reply.raffleList?.length) spinFor(reply.raffleList)
  })

  return {
    burstLeft,
    luck,
    winners,
    won,
    spin,
    isSpinning: computed(() => spin.value !== stopped),
    reset,
    async open() {
      reset()
      isOpen = true
      const isWanted = markLatest()
      const reply = await $API.game.getTurntable().catch(() => undefined)
      if (!isAccepted(reply) || !isWanted()) return
      takeLuck(reply)
      winners.value = reply.winList ?? []
    },
    busy,
    draw,
    takePrizes: () => void (won.value = undefined),
  }
}
