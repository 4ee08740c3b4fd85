/*
 * Handles the taps in the festival's task list. A task that isn't complete leads to the action
 * that belongs to its id; a complete one has its reward claimed, alone or together with the other
 * claimable ones. After a claim or a reported share, `reload` runs, so the list shows what the
 * server has recorded.
 */
import { reloadBalanceAfter } from '@/account/inquire'
import { shareCard } from '@/account/shareCard'
import { $API } from '@/api'
import { appSource, newYearPage } from '@/config'
import { navigateTo, toast, withQuery } from '@/kit'
import { type ApiReply, type FestivalTask, isAccepted, isSet } from '@/records'
import { useRoomEntry } from '@/room/entry/useRoomEntry'
import { useBusy } from '@/utils/useBusy'

/** Types of rooms that the quick match of a task can enter, each as `zType` and `gameType`. */
const supportedRoomTypes = ['0 1', '2 1', '2 2', '0 3', '2 4']

const isClaimable = (task: FestivalTask) =>
  isSet(task.task_complete_status) && !isSet(task.task_receive_reward)

interface Options {
  /**
   * A function, so each tap reads the current list. It may return undefined, which counts as
   * nothing to claim.
   */
  readonly tasks: () => readonly FestivalTask[] | undefined
  readonly reload: () => Promise<unknown>
  readonly close: () => void
}

const quickMatch: Parameters<typeof $API.game.roomAction>[0] =
  appSource === 1
    ? { actionType: '', fastType: 1 }
    : { actionType: 'fastOstravel', fastType: 2, source: 1, gameType: 2 }

/** Actions of the buttons in the festival's task list. */
export const useFestivalTasks = ({ tasks, reload, close }: Options) => {
  const { enter } = useRoomEntry('activity')

  const quickGame = () =>
    enter(async (rooms) => {
      // Pass a copy: `roomAction` adds the player's account key to its argument.
      const reply = await $API.game.roomAction({ ...quickMatch })
      const { zroom, error } = reply
      // A room with `zType` 2 and `gameType` 2 gives "2 2", which is in the list, so its reply
      // goes to `joinReply`. A reply without a room goes there too, with the server's message as
      // the text. Other rooms end in a toast.
      if (!zroom || supportedRoomTypes.includes(`${zroom.zType} ${zroom.gameType}`))
        return rooms.joinReply(reply, error.usermsg || '暂无房间类型')
      toast('暂无房间类型')
      return false
    })

  const toastReply = ({ error }: ApiReply, success: string) =>
    toast(isAccepted({ error }) ? success : error.usermsg || error.errmsg)

  const shareFestival = async () => {
    const sent = await shareCard({
      title: '新年福袋好礼，参加就送',
      summary: '我参加了新年福袋活动，奖品真的很多，你也来试试!>>',
      href: `${withQuery(newYearPage, { appSource })}#/`,
    })
    // Only a card that was sent is reported to the server.
    if (!sent) return
    toastReply(await $API.activity.sharetaskreport(), '分享成功')
    await reload()
  }

  const claim = async (claimed: readonly FestivalTask[]) => {
    try {
      const replies = await reloadBalanceAfter(
        Promise.all(
          claimed.map(({ task_id }) => $API.activity.getTaskreceivereward({ taskId: task_id })),
        ),
      )
      // Show one message for all claimed rewards: that of a refusal, if there is one.
      toastReply(replies.find(({ error }) => !isAccepted({ error })) ?? replies[0], '领取成功')
    } finally {
      // The claims run in parallel, and one lost reply rejects them all although the server may
      // have granted the others. So reload after a failure too.
      await reload()
    }
  }
  const { busy, run: claimAll } = useBusy(claim)

  // The keys are task ids. A tap on a task whose id has no entry does nothing.
  const taskActions: Readonly<Record<number, () => unknown>> = {
    57: close,
    58: quickGame,
    59: () => navigateTo('/pages/affair/invitation/invitation'),
    60: shareFestival,
    61: close,
  }

  return {
    busy,
    act(task: FestivalTask) {
      if (!isSet(task.task_complete_status)) return taskActions[Number(task.task_id)]?.()
      if (isClaimable(task)) return claim([task])
    },
    allArawDown() {
      const claimable = tasks()?.filter(isClaimable)
      return claimable?.length ? claimAll(claimable) : toast('暂无可领取任务')
    },
  }
}
