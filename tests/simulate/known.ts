/** What the app still does wrong, by the beginning of the finding. A mended fault loses its line. */
const known: readonly string[] = [
  // A lost status answer holds up the next poll for 15 s.
  'the room stands still',
  // A late status, or a phone that slept, leaves the countdown late until the next phase.
  'the countdown is wrong',
  // A new long connection forgets whose turn it is until the next status.
  'the microphone is closed',
  'who must act in cards has no button',
  // A phone that slept from one day's vote into the next day's shows the first one.
  'who must act in story has no button',
  // Who joins after the nominations is not told who stands on the block.
  'differs from a fresh client in block',
  // Who joins a talk about the assassination is not told who speaks.
  'differs from a fresh client in tip',
  // Who reloads while roles are for sale is offered his own one again.
  'differs from a fresh client in won',
]

export const isKnown = (finding: string) => known.some((name) => finding.startsWith(name))
