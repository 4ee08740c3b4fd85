import { computed, shallowRef } from 'vue'

/** A panel that the page opens. Without `close` only the player or the game closes it. */
interface RoomPanel {
  changeAllShow(...about: never[]): unknown
  close?(): unknown
}

/**
 * All panels that a room page opens: those that lie over the dimmed room, and `others`, which dim nothing or
 * see to it themselves. `slots.x` binds a panel to the name x: `<SetLimit v-bind="slots.setLimit" />`.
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
    /** Opens nothing while the panel isn't there yet. */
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
