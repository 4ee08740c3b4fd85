const pairsOf = (text: string) =>
  Object.fromEntries(text.split('&').map((piece) => piece.split('=').slice(0, 2)))

/** The name-value pairs of launch arguments that name a room. */
const parse = (launch: string): Record<string, string | undefined> => {
  if (launch.includes('?')) return pairsOf(launch.split('?')[1])
  if (launch.includes('&')) return pairsOf(launch)
  return { roomId: launch.split('roomId=')[1] }
}

const digits = /^\d+$/

/**
 * The room that a link asks for, with the link's stamp. The stamp makes one link open its room
 * only once while the app runs; a link without one opens nothing.
 */
export const roomOfLink = (launch: string, handledStamp: number | string) => {
  const { roomId = '', t = '' } = parse(launch)
  if (!digits.test(roomId) || !digits.test(t) || Number(t) === Number(handledStamp)) return
  return { room: Number(roomId), stamp: Number(t) }
}
