import { ref, shallowRef } from 'vue'
import { reloadBalanceAfter } from '@/account/inquire'
import { type ActivityBox, isAccepted, isSet } from '@/records'
import { toast } from '@/kit'
import { claimOrToast, fetchOrToast } from '@/server/requestOrToast'
import { useLatest } from '@/utils/useLatest'

/** Loads the reward chests for today's activity points, and claims them for the player. */
export const useActivityBoxes = (onClaimed: (box: ActivityBox) => void = () => {}) => {
  const boxes = shallowRef<readonly ActivityBox[]>([])
  const activity = ref(0)

  const markLatest = useLatest()
  const load = async () => {
    const isWanted = markLatest()
    const reply = await fetchOrToast('task/taskactivityboxlist')
    if (!isAccepted(reply) || !isWanted()) return
    boxes.value = reply.boxList ?? []
    activity.value = Number(reply.userActivity) || 0
  }

  const claim = async (box: ActivityBox) => {
    if (isSet(box.rewardStatus)) return
    const { boxId } = box
    const reply = await reloadBalanceAfter(claimOrToast('task/taskreceiveactivitybox', { boxId }))
    if (!reply) {
      // The server may have opened the chest although the reply was lost. Then show its reward.
      await load()
      const isOpen = boxes.value.some((one) => one.boxId === boxId && isSet(one.rewardStatus))
      return isOpen && onClaimed(box)
    }
    if (!isAccepted(reply)) return toast(reply.error.usermsg || reply.error.errmsg)
    boxes.value = boxes.value.map((one) =>
      one.boxId === boxId ? { ...one, rewardStatus: 1 } : one,
    )
    onClaimed(box)
    // Reload the chests. If an older reload is pending, its reply is ignored: it would show this
    // chest as closed.
    void load()
  }

  return { boxes, activity, load, claim }
}
