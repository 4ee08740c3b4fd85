import { computed, onScopeDispose, ref, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { useIsOnTop } from '@/kit'

interface StackedPanel {
  /** Name in `styles/layers.css`. */
  readonly layer: string
  /** Answers a tap beside it; false when that is meant for a panel below. */
  readonly leave: () => boolean
  /** Whether such a tap would close it; undefined when it is meant for a panel below. */
  readonly closes: () => boolean | undefined
  /** What a sheet does to the banners of gifts; a mere bar does nothing. */
  readonly banners?: () => 'above' | 'behind'
}
interface OpenPanel extends StackedPanel {
  readonly zIndex: Ref<number>
  readonly isOnTop: () => boolean
}

const open = shallowReactive(new Set<OpenPanel>())
/** The open panels of the page that the player sees, the one on top first. */
const fromTop = () =>
  [...open].filter(({ isOnTop }) => isOnTop()).sort((a, b) => b.zIndex.value - a.zIndex.value)
const openings = shallowRef(0)
/** Closes enlarged pictures: the player must see what is below them. */
export const closeEnlargedPictures = () => void (openings.value += 1)

/** Lowest z-index of a layer. */
const startOf = (layer: string) =>
  Number(getComputedStyle(document.documentElement).getPropertyValue(`--layer-${layer}`))

/** Places each panel that opens above the open panels of its layer. */
export const usePanelStack = (panel: StackedPanel) => {
  const zIndex = ref(0)
  const opened: OpenPanel = { ...panel, zIndex, isOnTop: useIsOnTop() }
  const leaveStack = () => void open.delete(opened)
  onScopeDispose(leaveStack)
  return {
    zIndex,
    moveToTop() {
      const others = [...open].filter(({ layer }) => layer === panel.layer)
      const highest = Math.max(...others.map((other) => other.zIndex.value))
      zIndex.value = Math.max(startOf(panel.layer), highest + 1)
      open.add(opened)
      closeEnlargedPictures()
    },
    leaveStack,
  }
}

/** Call on the back key. If the panel on top can't be closed, the panels below it stay open, too. */
export const closeTopPanel = () => void fromTop()[0]?.leave()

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

/** Closes an enlarged picture when a panel opens below it. */
export const useEnlargedPicture = (close: () => void) => watch(openings, close, { flush: 'sync' })
