import { type ShallowRef, shallowRef } from 'vue'
import { storage, type Stored } from '@/kit'
import { shareEqual } from './share'

type SetterName<Name extends string> = `set${Capitalize<Name>}`

type Refs<State> = { [Name in keyof State]: ShallowRef<State[Name]> }
type Setters<State> = {
  [Name in keyof State & string as SetterName<Name>]: (value: State[Name]) => void
}

/** `setGameStatus` for the field `gameStatus`. */
const setterName = (field: string) => `set${field[0].toUpperCase()}${field.slice(1)}`

/** Writes a field. A record that equals the present one keeps it, so that nobody is woken. */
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
  /** Puts fields back to their first values; without a name, all of them. */
  const reset = (...names: (keyof State)[]) => {
    const all = Object.keys(initial) as (keyof State)[]
    for (const name of names.length ? names : all) write(refs[name], initial[name])
  }
  return { refs, setters, reset }
}

/**
 * What is: state fields and their plain setters. Records are held as they came, without deep
 * reactivity; one that equals the present record is no news.
 */
export const fields = <State extends object>(initial: State) => makeFields(initial, write)

/**
 * What happens: the same, but each write counts, though it brings what the last one brought, and the
 * field holds the very record that was written.
 */
export const events = <State extends object>(initial: State) =>
  makeFields(initial, (field, value) => void (field.value = value))

/** A field that survives a restart under its own name. */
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

/** A first-in, first-out list that a component drains item by item. */
export const queue = <T>() => {
  const list: ShallowRef<readonly T[]> = shallowRef([])
  return {
    list,
    push: (item: T) => void (list.value = [...list.value, item]),
    shift: () => void (list.value.length && (list.value = list.value.slice(1))),
    clear: () => void (list.value.length && (list.value = [])),
  }
}
