/**
 * Builds the title and summary for a link to a room from a table by room type. Types with a `game`
 * get an offer that names the game and the number of players, the others a general invitation.
 */
const come = '点我加入>>'

/** Texts for links to a room, by room type. */
const texts: Readonly<Record<string, { readonly title: string; readonly game?: string }>> = {
  gameA: { title: '来陪我一起Tolvane', game: 'Tolvane' },
  gameB: { title: '来陪我一起Ostravel', game: 'Ostravel' },
  gameC: { title: '来陪我一起Ostravel', game: 'Ostravel' },
  gameD: { title: '来陪我一起Tolvane文字', game: 'Tolvane' },
  gameE: { title: '差你一个,来陪我“派对房”' },
  gameG: { title: '来陪我一起Tolvane兰斯洛特局' },
  gameH: { title: '来陪我一起Morvanti' },
}

export const shareTexts = (typeNmae: string, roomId: number | string, players: number) => {
  const { title, game } = texts[typeNmae] ?? {}
  // A type that isn't in the table gets empty texts instead of an error.
  if (!title) return { title: '', summary: '' }
  const offer = game
    ? `${game}${players}人局精彩对决，就差你了，${come}`
    : '来房间和有趣的小伙伴一起玩耍>>'
  return { title, summary: `房间号${roomId}，${offer}` }
}
