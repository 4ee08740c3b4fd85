const wide = /[\u4E00-\u9FA5\u3000-\u303F\uFF00-\uFFEF]/
const narrow = new Set(`iltfjIr1[]()'"|;:,.`)
const broad = new Set('WMDBOQ0@#%&{}<>')

const widthOf = (character: string) => {
  if (wide.test(character)) return 39
  if (narrow.has(character)) return 20
  return broad.has(character) ? 25 : 22.5
}

const minIndent = 150

/** Returns the minimum width of a writer's portrait and name, before the message, in rpx. */
export const textIndent = (name = '') => {
  if (!name) return minIndent
  const width = Array.from(name).reduce((sum, character) => sum + widthOf(character), 0)
  return Math.max((width <= 120 ? 140 : width) + 20, minIndent)
}
