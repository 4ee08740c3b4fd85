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
import { spinTo, ticketPrice } from './luckyWheel'

const reportPrizesInBag = () => toast('抽奖成功，奖品已放入礼物背包')
const stopped = { degrees: 0, duration: 0 }
/** So long he looks at the wheel before the prizes cover it, or at the message in their place. ms */
const pause = 1000

/** What the server tells of the wheel, and the draws of one opening. */
export const useLuckyWheel = () => {
  const { left: burstLeft, start: startBurst, stop: stopBurst } = useSheetCountdown(() => {})
  const luck = ref(0)
  const winners = shallowRef<readonly WheelWinner[]>([])
  /** What the last draw has won, as soon as the wheel has come to it. */
  const won = shallowRef<readonly WheelPrize[]>()
  const spin = shallowRef(stopped)
  const landing = useDelay()
  const dropEarlier = useLatest()
  let isOpen = false

  const takeLuck = ({ rampageEndSec, curRampagePoint }: Partial<WheelReply>) => {
    startBurst(rampageEndSec ?? 0)
    luck.value = curRampagePoint ?? 0
  }

  const spinFor = (prizes: readonly WheelPrize[]) => {
    spin.value = spinTo(prizes[0].id)
    landing.start(spin.value.duration + pause, () => {
      won.value = prizes.slice(0, 3)
      spin.value = stopped
    })
  }

  const reset = () => {
    // He has paid for the prizes that the wheel doesn't come to any more.
    if (spin.value !== stopped) reportPrizesInBag()
    isOpen = false
    dropEarlier()
    landing.cancel()
    stopBurst()
    spin.value = stopped
    won.value = undefined
  }

  // A room may end without closing its panels.
  onScopeDispose(reset)

  const isHere = useIsOnTop()
  const { busy, run: draw } = useBusy(async (nums: number): Promise<void> => {
    const reply = await pay({
      what: `wheel ${nums}`,
      means: diamonds(nums * ticketPrice),
      send: (requestId) => $API.game.lottery({ raffle_nums: nums, requestId }),
      whereToCheck: '余额和礼物背包',
      onLateSuccess: reportPrizesInBag,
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
    // Nobody knows the prizes of a lost answer but the bag, and nobody looks at a closed wheel.
    if (reply.isLost || !isOpen) {
      reportPrizesInBag()
      // Who still taps for this draw hasn't read that yet, and would pay for another one.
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
      const isWanted = dropEarlier()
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
