import { type ShallowRef, shallowRef } from 'vue'
import { storage, type Stored } from '@/kit'
import { shareEqual } from './share'

type SetterName<Name extends string> = `set${Capitalize<Name>}`

type Refs<State> = { [Name in keyof State]: ShallowRef<State[Name]> }
type Setters<State> = {
  [Name in keyof State & string as SetterName<Name>]: (value: State[Name]) => void
}

/** Returns e.g. `setGameStatus` for `gameStatus`. */
const setterName = (field: string) => `set${field[0].toUpperCase()}${field.slice(1)}`

/** Writes a field. If the value equals the old one, the old object stays and no watcher runs. */
export const write = <T>(field: ShallowRef<T>, value: T) => {
  field.value = shareEqual(field.value, value)
}

const makeFields = <State extends object>(
  initial: State,
  write: <T>(field: ShallowRef<T>, value: T) => void,
) => {
  const refs = Object.fromEntries(
    Object.entries(initial).map(([name, value]) => [name, shallowRef(value)]),
  ) as Refs<State>
  const setters = Object.fromEntries(
    Object.entries<ShallowRef>(refs as Record<string, ShallowRef>).map(([name, field]) => [
      setterName(name),
      (value: unknown) => write(field, value),
    ]),
  ) as Setters<State>
  /** Resets the named fields to their initial values; without names, all fields. */
  const reset = (...names: (keyof State)[]) => {
    const all = Object.keys(initial) as (keyof State)[]
    for (const name of names.length ? names : all) write(refs[name], initial[name])
  }
  return { refs, setters, reset }
}

/**
 * Creates fields for a state, with setters. Objects aren't deeply reactive. Writing an equal value
 * triggers no watcher.
 */
export const fields = <State extends object>(initial: State) => makeFields(initial, write)

/**
 * Creates fields for events, with setters. Writing a new object triggers watchers even if it equals
 * the last one.
 */
export const events = <State extends object>(initial: State) =>
  makeFields(initial, (field, value) => void (field.value = value))

/** Creates a field that is also kept in `storage`. `empty` replaces an invalid value. */
export const persisted = <Name extends keyof Stored>(
  name: Name,
  isValid: (stored: unknown) => stored is Stored[Name],
  empty: Stored[Name],
) => {
  const stored: unknown = storage.get(name)
  const field = shallowRef<Stored[Name]>(isValid(stored) ? stored : empty)
  const set = (value: Stored[Name]) => {
    storage.set(name, value)
    field.value = value
  }
  return { field, set }
}

/** Creates a queue whose items a component handles one by one. */
export const queue = <T>() => {
  const list: ShallowRef<readonly T[]> = shallowRef([])
  return {
    list,
    push: (item: T) => void (list.value = [...list.value, item]),
    shift: () => void (list.value.length && (list.value = list.value.slice(1))),
    clear: () => void (list.value.length && (list.value = [])),
  }
}
