import { computed, shallowRef } from 'vue'

/** A panel that the page opens. */
interface RoomPanel {
  changeAllShow(...about: never[]): unknown
  close(): unknown
}

/**
 * The panels that a room page opens. `slots.x` binds a panel to the name x:
 * `<SetLimit v-bind="slots.setLimit" />`.
 */
export const useRoomPanels = <Name extends string>(...names: readonly Name[]) => {
  const panels = new Map<Name, RoomPanel>()
  const opened = shallowRef<readonly Name[]>([])
  const forget = (name: Name) => void (opened.value = opened.value.filter((one) => one !== name))

  const slot = (name: Name) => ({
    ref: (panel: unknown) =>
      void (panel ? panels.set(name, panel as RoomPanel) : panels.delete(name)),
    onClose: () => forget(name),
  })

  return {
    slots: Object.fromEntries(names.map((name) => [name, slot(name)])) as Record<
      Name,
      ReturnType<typeof slot>
    >,
    isAnyOpen: computed(() => opened.value.length > 0),
    isOpen: (name: Name) => opened.value.includes(name),
    /** Opens nothing while the panel isn't there yet. */
    open(name: Name, ...about: unknown[]) {
      const panel = panels.get(name)
      if (!panel) return
      forget(name)
      opened.value = [...opened.value, name]
      panel.changeAllShow(...(about as never[]))
    },
    close: (name: Name) => panels.get(name)?.close(),
    closeAll: () => opened.value.forEach((name) => panels.get(name)?.close()),
  }
}
