import { computed, onBeforeUnmount, reactive, ref, shallowRef, useTemplateRef } from 'vue'
import { $API } from '@/api'
import { draws } from '@/account/means'
import { pay } from '@/account/paying'
import { onShow, toast } from '@/kit'
import {
  type ApiReply,
  type FestivalRaffleReply,
  type FestivalTask,
  isAccepted,
  type WheelPrize,
} from '@/records'
import { useBusy } from '@/utils/useBusy'
import { useLatest } from '@/utils/useLatest'
import { useStay } from '@/utils/useStay'

/** Members of a prize wheel component that `useFestival` uses. */
export interface Wheel {
  readonly isSpinning: boolean
  readonly turntableRotate: (id: number | string) => void
}

interface Options<Reply> {
  /**
   * Returns a name or id of the festival. A function, because some pages get the id only in
   * `onLoad`.
   */
  readonly name: () => string
  readonly ask: () => Promise<Reply>
  readonly raffle: (requestId: string) => Promise<ApiReply<FestivalRaffleReply>>
  /** Toast for players who draw again before the last draw has ended; by default there is none. */
  readonly spinningText?: string
}

/**
 * State and actions of a festival: lucky bags, tasks, and draws from a prize wheel. The page gives
 * its wheel the template ref `wheel`, and passes the returned object to `FestivalPage`.
 */
export const useFestival = <Reply extends ApiReply & { readonly surplusRaffleCount?: number }>({
  name,
  ask,
  raffle,
  spinningText,
}: Options<Reply>) => {
  const wheel = useTemplateRef<Wheel>('wheel')
  const state = shallowRef<Reply>()
  const taskList = shallowRef<readonly FestivalTask[]>()
  /**
   * Reason why there is no festival to show: "over" = the server refused it, e.g. because the
   * festival has ended; "failed" = no reply; "" = no problem, or earlier data can be shown.
   */
  const trouble = ref<'' | 'failed' | 'over'>('')
  const prize = shallowRef<WheelPrize>()
  const isPrizeShown = ref(false)
  const surplusRaffleCount = computed(() => Number(state.value?.surplusRaffleCount ?? 0))
  useStay('新年活动-停留时间')

  const loadTasks = async (isWanted: () => boolean) => {
    const reply = await $API.activity.getNewyeartasklist()
    if (isAccepted(reply) && isWanted()) taskList.value = reply.taskList ?? []
  }
  const loadState = async (isWanted: () => boolean) => {
    const reply = await ask()
    if (!isWanted()) return
    if (isAccepted(reply)) state.value = reply
    trouble.value = state.value ? '' : 'over'
  }
  const isLoading = ref(false)
  const markLatest = useLatest()
  /** Loads the festival and its tasks. Rejects if one of the replies is missing. */
  const load = () => {
    const isWanted = markLatest()
    isLoading.value = true
    return Promise.all([loadState(isWanted), loadTasks(isWanted)]).finally(() => {
      if (isWanted()) isLoading.value = false
    })
  }
  const reload = () =>
    load().catch(() => {
      if (!state.value) trouble.value = 'failed'
    })
  // Reload: the player may have completed tasks on other pages.
  onShow(reload)

  const toastPrizeInBag = () => toast('抽奖成功，奖品请在背包里查看')
  // If the page closes before the wheel has stopped, a toast tells the player about the prize.
  onBeforeUnmount(() => wheel.value?.isSpinning && toastPrizeInBag())
  const { busy, run: requestDraw } = useBusy(async () => {
    const reply = await pay({
      what: `draw ${name()}`,
      means: draws(ask),
      send: raffle,
      whereToCheck: '剩余抽奖次数和背包',
      onLateSuccess: toastPrizeInBag,
    })
    void reload()
    if (!reply) return
    if (!isAccepted(reply)) return toast(reply.error.usermsg || '抽奖失败')
    if (reply.isLost) return toastPrizeInBag()
    prize.value = reply.raffleList?.[0]
    if (!prize.value) return
    wheel.value?.turntableRotate(prize.value.id)
    // If the prize isn't on the wheel, the wheel doesn't spin: show a toast instead.
    if (!wheel.value?.isSpinning) toastPrizeInBag()
  })

  const drawPrize = () => {
    const isRunning = busy.value || !!wheel.value?.isSpinning
    if (isRunning && spinningText) return toast(spinningText)
    if (surplusRaffleCount.value < 1) return toast('抽奖次数不够')
    if (!isRunning) void requestDraw()
  }

  return reactive({
    state,
    taskList,
    surplusRaffleCount,
    trouble,
    isLoading,
    prize,
    isPrizeShown,
    reload,
    drawPrize,
    drawPrizeOk: () => void (isPrizeShown.value = true),
    closePrize: () => void (isPrizeShown.value = false),
  })
}
