import { computed, onScopeDispose, ref, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { useIsOnTop } from '@/kit'

interface StackedPanel {
  /** Answers a tap beside it; false when that is meant for a panel below. */
  readonly leave: () => boolean
  /** Whether such a tap would close it; undefined when it is meant for a panel below. */
  readonly closes: () => boolean | undefined
  /** What a sheet does to the banners of gifts; a mere bar does nothing. */
  readonly banners?: () => 'above' | 'behind'
}
interface OpenPanel extends StackedPanel {
  readonly level: Ref<number>
  readonly isOnTop: () => boolean
}

const open = shallowReactive(new Set<OpenPanel>())
/** The open panels of the page that the player sees, the one on top first. */
const fromTop = () =>
  [...open].filter(({ isOnTop }) => isOnTop()).sort((a, b) => b.level.value - a.level.value)
const openings = shallowRef(0)
/** Closes what a player only looks at: he has to see what lies below it. */
export const closeEnlargedPictures = () => void (openings.value += 1)

/**
 * The level of a panel among the open ones: what a player opens lies over what the game has opened
 * before, and the other way round.
 */
export const usePanelStack = (panel: StackedPanel) => {
  const level = ref(0)
  const opened: OpenPanel = { ...panel, level, isOnTop: useIsOnTop() }
  const leaveStack = () => void open.delete(opened)
  onScopeDispose(leaveStack)
  return {
    level,
    moveToTop() {
      level.value = Math.max(-1, ...[...open].map((other) => other.level.value)) + 1
      open.add(opened)
      closeEnlargedPictures()
    },
    leaveStack,
  }
}

/** A tap on the mask that lies under the panels. */
export const tapOutside = () => void fromTop().some(({ leave }) => leave())

/** Whether such a tap would close anything now. */
export const useClosesOnTapOutside = () =>
  computed(() =>
    fromTop()
      .find(({ closes }) => closes() !== undefined)
      ?.closes(),
  )

/** Banners of gifts would hide what the sheet on top says. */
export const useHidesBanners = () =>
  computed(
    () =>
      fromTop()
        .find(({ banners }) => banners)
        ?.banners?.() === 'behind',
  )

/** What a player only looks at closes when a panel opens below it. */
export const useEnlargedPicture = (close: () => void) => watch(openings, close, { flush: 'sync' })
