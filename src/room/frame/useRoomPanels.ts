import { computed, shallowRef } from 'vue'

/** Panel that the page can open. Without `close`, the page can't close it. */
interface RoomPanel {
  changeAllShow(...about: never[]): unknown
  close?(): unknown
}

/**
 * Opens and closes a room page's panels by name. An open panel from `dimming` dims the room, a
 * panel from `others` doesn't.
 * `slots.x` connects the panel named x: `<SetLimit v-bind="slots.setLimit" />`.
 */
export const useRoomPanels = <Name extends string>(
  dimming: readonly Name[],
  others: readonly Name[] = [],
) => {
  const panels = new Map<Name, RoomPanel>()
  const opened = shallowRef<readonly Name[]>([])
  const forget = (name: Name) => void (opened.value = opened.value.filter((one) => one !== name))

  const slot = (name: Name) => ({
    ref: (panel: unknown) =>
      void (panel ? panels.set(name, panel as RoomPanel) : panels.delete(name)),
    onClose: () => forget(name),
  })

  const close = (name: Name) => panels.get(name)?.close?.()

  return {
    slots: Object.fromEntries([...dimming, ...others].map((name) => [name, slot(name)])) as Record<
      Name,
      ReturnType<typeof slot>
    >,
    isDimmed: computed(() => opened.value.some((name) => dimming.includes(name))),
    isOpen: (name: Name) => opened.value.includes(name),
    /** Opens a panel. Does nothing if the panel isn't mounted yet. */
    open(name: Name, ...about: unknown[]) {
      const panel = panels.get(name)
      if (!panel) return
      forget(name)
      opened.value = [...opened.value, name]
      panel.changeAllShow(...(about as never[]))
    },
    close,
    closeAll: () => opened.value.forEach(close),
  }
}
