export interface Sound {
  /** Folder and name, without extension. */
  readonly path: string
  readonly wav: () => Buffer
}

/** The same sound in another folder. */
export const copy = (path: string, of: readonly Sound[], source: string): Sound => {
  const sound = of.find((other) => other.path === source)
  if (!sound) throw new Error(`There is no sound ${source}`)
  return { ...sound, path }
}
