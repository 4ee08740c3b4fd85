import { onScopeDispose, shallowReactive } from 'vue'
import { useIsOnTop } from '@/kit'
import { useDialogue } from '@/store'

interface Door {
  readonly isOnTop: () => boolean
  /** The player has to answer something else on this page first. */
  readonly isHeld: () => boolean
}

/** Those of all living pages. */
const doors = shallowReactive(new Set<Door>())

/** Gives the component's page a door, over which questions may show. */
export const addDoor = (door: Door) => {
  const dialogue = useDialogue()
  doors.add(door)
  onScopeDispose(() => {
    doors.delete(door)
    if (dialogue.doorQuestion?.isOnTop === door.isOnTop) dialogue.setDoorQuestion(undefined)
  })
}

/**
 * What the door asks over the page that the player sees. Elsewhere a question would cover a running
 * game, or the page on which he does what is asked for.
 */
export const questionNow = () => {
  const here = [...doors].filter(({ isOnTop }) => isOnTop())
  if (!here.length || here.some(({ isHeld }) => isHeld())) return
  const { chenmiShow, doorQuestion } = useDialogue()
  if (chenmiShow) return 'chenmiShow'
  return doorQuestion?.isOnTop() ? doorQuestion.about : undefined
}

/** Whether the door has a question for the component's page, on which the rest then waits. */
export const useDoorAsks = () => {
  const isOnTop = useIsOnTop()
  const dialogue = useDialogue()
  return () => dialogue.chenmiShow || dialogue.doorQuestion?.isOnTop === isOnTop
}
