import { computed, onScopeDispose, ref, type Ref, shallowReactive, shallowRef, watch } from 'vue'
import { useIsOnTop } from '@/kit'

interface StackedPanel {
  /** Layer from `styles/layers.css`. */
  readonly layer: string
  /** Called when the player taps outside or goes back. False = another panel may handle that. */
  readonly leave: () => boolean
  /** Whether a tap outside would close the panel; undefined = the panel below handles it. */
  readonly closes: () => boolean | undefined
  /** Position of gift banners while the panel is open; undefined = the panel doesn't change it. */
  readonly banners?: () => 'above' | 'behind'
}
interface OpenPanel extends StackedPanel {
  readonly zIndex: Ref<number>
  readonly isOnTop: () => boolean
}

const openPanels = shallowReactive(new Set<OpenPanel>())
/** Returns the open panels of the visible page, the topmost first. */
const fromTop = () =>
  [...openPanels].filter(({ isOnTop }) => isOnTop()).sort((a, b) => b.zIndex.value - a.zIndex.value)
const pictureCloseCount = shallowRef(0)
/** Closes enlarged pictures, because the player must see what they cover. */
export const closeEnlargedPictures = () => void (pictureCloseCount.value += 1)

/** Returns the lowest z-index of a layer. */
const lowestZIndex = (layer: string) =>
  Number(getComputedStyle(document.documentElement).getPropertyValue(`--layer-${layer}`))

/** Lets a panel join the open panels: `moveToTop` shows it above the others of its layer. */
export const usePanelStack = (panel: StackedPanel) => {
  const zIndex = ref(0)
  const opened: OpenPanel = { ...panel, zIndex, isOnTop: useIsOnTop() }
  const leaveStack = () => void openPanels.delete(opened)
  onScopeDispose(leaveStack)
  return {
    zIndex,
    moveToTop() {
      const others = [...openPanels].filter(({ layer }) => layer === panel.layer)
      const highest = Math.max(...others.map((other) => other.zIndex.value))
      zIndex.value = Math.max(lowestZIndex(panel.layer), highest + 1)
      openPanels.add(opened)
      closeEnlargedPictures()
    },
    leaveStack,
    /**
     * Call when the player goes back and this panel was opened last. The topmost panel handles
     * that, or this panel if the topmost panel's `leave` returns false.
     */
    goBack: () => void (fromTop()[0]?.leave() || panel.leave()),
  }
}

/** Call on a tap outside the panels. The topmost panel whose `leave` returns true handles it. */
export const handleTapOutside = () => void fromTop().some(({ leave }) => leave())

/** Whether a tap outside the panels would close a panel now. */
export const useClosesOnTapOutside = () =>
  computed(() =>
    fromTop()
      .find(({ closes }) => closes() !== undefined)
      ?.closes(),
  )

/** Whether gift banners must be behind the panels, because they would cover the topmost panel. */
export const useHidesBanners = () =>
  computed(
    () =>
      fromTop()
        .find(({ banners }) => banners)
        ?.banners?.() === 'behind',
  )

/** Calls `close` when enlarged pictures must close, e.g. because a panel opens below them. */
export const onCloseEnlargedPictures = (close: () => void) =>
  watch(pictureCloseCount, close, { flush: 'sync' })
