export interface Sound {
  /** Folder and name, without extension. */
  readonly path: string
  readonly wav: () => Buffer
}

/** Returns the sound of `source` with another path. */
export const copy = (path: string, of: readonly Sound[], source: string): Sound => {
  const sound = of.find((other) => other.path === source)
  if (!sound) throw new Error(`There is no sound ${source}`)
  return { ...sound, path }
}
