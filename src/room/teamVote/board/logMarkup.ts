/** Part of a log entry. `tone` is its colour, by default that of normal text. */
export interface LogPart {
  readonly text: string
  readonly tone?: 'evil' | 'good' | 'bright'
}

const tones = { '<$': 'evil', '<!': 'good', '<?': 'bright' } as const
const ends = { evil: '$>', good: '!>', bright: '?>' } as const
const marks = /(<[$!?&]|[$!?&]>|<br>)/

/** Returns the title if a log entry is only a title, e.g. of a mission; otherwise undefined. */
export const logHeader = (content: string): string | undefined => /^<&([^]*)&>$/.exec(content)?.[1]

/**
 * Splits a log entry into rows of coloured text. Only the server's own markers and `<br>` count as
 * markup: everything else, even other HTML, is shown as text.
 */
export const logRows = (content: string): readonly (readonly LogPart[])[] => {
  const rows: LogPart[][] = [[]]
  let tone: LogPart['tone']
  for (const piece of content.split(marks)) {
    if (piece === '' || piece === '<&' || piece === '&>') continue
    if (piece === '<br>') rows.push([])
    else if (piece in tones) tone = tones[piece as keyof typeof tones]
    else if (tone && piece === ends[tone]) tone = undefined
    else rows.at(-1)!.push({ text: piece, tone })
  }
  return rows
}
