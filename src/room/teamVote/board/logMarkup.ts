/** A piece of a log line; the tone is the colour in which it shows. */
export interface LogPart {
  readonly text: string
  readonly tone?: 'evil' | 'good' | 'bright'
}

const tones = { '<$': 'evil', '<!': 'good', '<?': 'bright' } as const
const ends = { evil: '$>', good: '!>', bright: '?>' } as const
const marks = /(<[$!?&]|[$!?&]>|<br>)/

/** The title of a mission, which heads the lines that follow; undefined for other lines. */
export const logHeader = (content: string): string | undefined => /^<&([^]*)&>$/.exec(content)?.[1]

/**
 * The rows of a log line. Nothing but the server's own marks is markup: all else is text, whatever
 * it looks like.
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
