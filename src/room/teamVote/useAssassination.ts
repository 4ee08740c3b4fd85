/*
 * Holds the logic of the assassination sheet: it follows the phase of the game, opens the sheet
 * for an evil player's choice or for the result, and closes it otherwise. A free target goes
 * straight to `attack`; a paid one is normally stored as `unpaidAssassination` first, while the
 * sheet closes and reopens to ask for the payment. Both ways end in `lock`, which is also reached
 * when a status from the server shows the target as final. The chosen target, the unpaid one and
 * the lock live in the game store, where code outside the sheet can read them.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { $API, report } from '@/api'
import { sendPurchase } from '@/account/consent'
import { reloadBalanceAfter } from '@/account/inquire'
import { storage, useIsOnTop } from '@/kit'
import { type AttackMark, TeamVotePhase as Phase, type TeamVoteStatusData } from '@/records'
import { toastNoReply } from '@/server/request'
import { type SeatPick, useGame } from '@/store'
import { handlePurchase } from '@/payment/purchase'
import { pickAt, toSeatPick } from '@/room/frame/pickedSeat'
import { useDelay, useSheetCountdown } from '@/utils/timers'
import { usePanel } from '@/room/frame/usePanel'
import { phaseAndCaptain } from './phases'
import {
  assassinationResultEntries,
  type AssassinationResultEntry,
} from './assassinationResultEntries'
import { currentVariant, isEvilNow } from './variant'
import { useMove } from '@/room/session/useMove'

interface AssassinationResult {
  readonly isHit: boolean
  readonly killed?: SeatPick
  readonly lines: readonly AssassinationResultEntry[]
}

const resultTime = 5
/** Delay between confirming a target that costs diamonds and asking for the payment, in ms. */
const paymentDialogDelay = 1500
const closeAnimationTime = 200

/** State and actions of the assassination sheet: choice of a target, payment and result. */
export const useAssassination = (emitClose: () => void) => {
  const game = useGame()
  const { move, choice } = useMove()
  const isHere = useIsOnTop()
  const panel = usePanel(emitClose)
  const mode = ref<'' | 'selKill' | 'killPay' | 'killRes'>('')
  const result = shallowRef<AssassinationResult>()
  const paymentTimer = useDelay()
  const clearTimer = useDelay()

  const self = computed(() => game.gameSelf?.userGame)
  const isBad = computed(() => isEvilNow(self.value?.selfRole))
  // A missing or negative price becomes 0, which means free.
  const price = computed(() => Math.max(0, self.value?.attackCoin ?? 0))
  const isPicking = () => game.phase === Phase.assassinationPick

  const open = (next: typeof mode.value) => {
    // A `forget` still due from a close within the last 200 ms would empty the sheet that opens
    // now.
    clearTimer.cancel()
    mode.value = next
    panel.changeAllShow()
  }

  // Runs 200 ms after a close, so that the content stays while the sheet goes away.
  const forget = () => {
    mode.value = ''
    // The sheet will reopen to ask for the payment: keep the chosen target until then.
    if (game.unpaidAssassination) return
    game.setIsLockKill(false)
    game.setCurrentSelKillUser(null)
  }

  const close = () => {
    countdown.stop()
    panel.close()
    clearTimer.start(closeAnimationTime, forget)
  }
  // `close` mentions this constant before its declaration; that works because `close` is first
  // called by the watcher below.
  const countdown = useSheetCountdown(close)

  /** Returns the player's target as the server has stored it, and whether it is final. */
  const ownTarget = () => {
    // The marks lie on the attacked seat and name the attacker: a mark with `launchAttackSeqId` 0
    // on seat 3 means that seat 0 has chosen seat 3.
    const isOwn = (mark: AttackMark) => mark.launchAttackSeqId === self.value?.seqId
    for (const seat of game.gameUserList.user) {
      const mark = seat.userGame?.attackData?.find(isOwn)
      if (mark && !seat.isEmpty)
        return { pick: toSeatPick(seat), isFinal: mark.launchPreAttackFlag === 0 }
    }
  }

  const lock = (pick: SeatPick) => {
    // The choice is final: a payment dialog still waiting for its delay must not open.
    paymentTimer.cancel()
    game.setUnpaidAssassination(null)
    game.setCurrentSelKillUser(pick)
    game.setIsLockKill(true)
    open('selKill')
  }

  const resultOf = (data: TeamVoteStatusData): AssassinationResult => {
    const { decidingRole: role, isDecidingRoleSpecial: hasSpecialEntry } = currentVariant()
    const killer = game.gameUserList.user.find((seat) => seat.userGame?.showRole === role)
    return {
      isHit: data.killResult === 1,
      killed: pickAt(game.gameUserList, data.killSeqId),
      lines: assassinationResultEntries(data.killAttackList, {
        role,
        seat: killer?.userGame?.seqId ?? -1,
        hasSpecialEntry,
      }),
    }
  }

  watch(
    phaseAndCaptain,
    () => {
      const { phase } = game
      paymentTimer.cancel()
      countdown.stop()
      // An unpaid choice ends with the phase or the captain. Dropping it also lets the `forget`
      // after `close` clear the target.
      game.setUnpaidAssassination(null)
      if (phase === Phase.assassinationPick && isBad.value) {
        open('selKill')
        // The player may have chosen a target before a reload.
        const target = ownTarget()
        // Only shows the target; the watcher below locks it if it is final.
        if (target) game.setCurrentSelKillUser(target.pick)
      } else if (phase === Phase.assassinationResult) {
        result.value = resultOf(game.statusData as TeamVoteStatusData)
        open('killRes')
        countdown.start(resultTime)
      } else close()
    },
    { immediate: true },
  )

  // The reply may have been lost: lock the choice as soon as a status says that it is final.
  watch(
    () => isPicking() && isBad.value && !game.isLockKill && ownTarget(),
    (target) => target && target.isFinal && lock(target.pick),
    { immediate: true },
  )

  const attack = async (pick: SeatPick) => {
    // Read before the wait: `mode` may change while the request runs.
    const isPaidStep = mode.value === 'killPay'
    const reply = await move(
      ({ gId }) =>
        sendPurchase(
          `knife ${gId} ${pick.index}`,
          (requestId) =>
            reloadBalanceAfter($API.game.attack({ gId, seqId: pick.index, requestId })),
          price.value,
        ),
      'target',
    )
    if (!reply) {
      // A status may have locked the target in the meantime, or the phase may be over; then the
      // lost reply no longer matters to the player.
      if (isPicking() && !game.isLockKill) toastNoReply()
      return
    }
    const isSent = handlePurchase(reply, {
      isHere,
      retry: () => attack(pick),
      isOnSale: isPicking,
      event: isPaidStep ? undefined : 'Tolvane-刺杀-余额不足-进入充值',
      fallback: isPaidStep ? '刺杀失败' : '刺杀异常',
    })
    if (!isSent) return
    lock(pick)
    if (!isPaidStep) report('Tolvane-付费刺杀')
  }

  return {
    ...panel,
    close,
    choice,
    mode,
    result,
    price,
    isBad,
    isAssassin: computed(() => {
      const { decidingRole, isDecidingRoleSpecial } = currentVariant()
      return isDecidingRoleSpecial && self.value?.selfRole === decidingRole
    }),

    /** Confirms the target. Asks first if it costs diamonds, unless `payAttackStatus` is 1. */
    sureKill() {
      const pick = game.currentSelKillUser
      if (!pick) return
      if (!price.value || Number(storage.get('payAttackStatus')) === 1) return attack(pick)
      // Must be set before `forget` runs at 200 ms, or the target would be cleared before the
      // payment opens at 1500 ms.
      game.setUnpaidAssassination(pick)
      close()
      paymentTimer.start(paymentDialogDelay, () => open('killPay'))
    },
    sureKillPay: () => game.unpaidAssassination && attack(game.unpaidAssassination),
    /** Returns to the choice without paying: the player may prefer another target. */
    closeKill() {
      // The sheet stays open and the target stays selected, so `sureKill` can start again from
      // here.
      game.setUnpaidAssassination(null)
      mode.value = 'selKill'
    },
  }
}
