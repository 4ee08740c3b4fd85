import { onScopeDispose, type Ref, ref } from 'vue'

const open = new Set<Ref<number>>()

/**
 * The level of a panel among the open ones: what a player opens lies over what the game has opened
 * before, and the other way round.
 */
export const useFront = () => {
  const level = ref(0)
  const leaveFront = () => void open.delete(level)
  onScopeDispose(leaveFront)
  return {
    level,
    comeToFront() {
      level.value = Math.max(-1, ...[...open].map((other) => other.value)) + 1
      open.add(level)
    },
    leaveFront,
  }
}
