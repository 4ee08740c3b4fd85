import { ref, shallowRef } from 'vue'
import { movesMoney } from '@/account/inquire'
import { type ActivityBox, isAccepted, isSet } from '@/records'
import { toast } from '@/kit'
import { askEndpoint, claimAtEndpoint } from '@/server/endpoint'
import { useLatest } from '@/utils/useLatest'

/** The chests that today's activity opens. */
export const useActivityBoxes = (onClaimed: (box: ActivityBox) => void = () => {}) => {
  const boxes = shallowRef<readonly ActivityBox[]>([])
  const activity = ref(0)

  const dropEarlier = useLatest()
  const load = async () => {
    const isWanted = dropEarlier()
    const reply = await askEndpoint('task/taskactivityboxlist')
    if (!isAccepted(reply) || !isWanted()) return
    boxes.value = reply.boxList ?? []
    activity.value = Number(reply.userActivity) || 0
  }

  const claim = async (box: ActivityBox) => {
    if (isSet(box.rewardStatus)) return
    const { boxId } = box
    const reply = await movesMoney(claimAtEndpoint('task/taskreceiveactivitybox', { boxId }))
    if (!reply) {
      // The chest may be open all the same: then he learns what was in it.
      await load()
      const isOpen = boxes.value.some((one) => one.boxId === boxId && isSet(one.rewardStatus))
      return isOpen && onClaimed(box)
    }
    if (!isAccepted(reply)) return toast(reply.error.usermsg || reply.error.errmsg)
    boxes.value = boxes.value.map((one) =>
      one.boxId === boxId ? { ...one, rewardStatus: 1 } : one,
    )
    onClaimed(box)
    // An answer that is on its way may still show the chest closed.
    void load()
  }

  return { boxes, activity, load, claim }
}
