import type { HTMLElement } from 'happy-dom'
import type { Phone } from './phone'
import { controls, isPickingSeats, isShown, labelOf } from './player'

/** What passes by itself, counts seconds, or belongs to the player alone. */
const ignored = [
  '.van-toast .gift-banner .barrage .medal .tips .captain-banner .flying-cards .deal-cards',
  '.count .clock .time .bar-button>b .leaving .guess .speak-button .take-back .revealed .start',
  '.sword.picked .sword-sheet>footer',
].flatMap((names) => names.split(' '))

/** What the open page says, piece by piece, with the class of the part that says it. */
export const textsOn = (phone: Phone) => {
  const texts: string[] = []
  // Whom the player has picked until now stands on his sheet alone.
  const hidden = isPickingSeats(phone) ? [...ignored, '.sheet .badge'] : ignored
  const addTexts = (element: HTMLElement, place: string) => {
    if (hidden.some((name) => element.matches(name)) || !isShown(element)) return
    const name = [...element.classList].find((one) => one !== 'picked') ?? place
    const state = ['disabled', 'aria-busy'].filter((key) =>
      /^(?:true|)$/.test(element.getAttribute(key) ?? 'no'),
    )
    const label = element.getAttribute('alt') ?? element.getAttribute('aria-label')
    if (label || state.length) texts.push([name, label, ...state].join(' '))
    for (const child of element.childNodes) {
      if (child.nodeType === 1) addTexts(child as HTMLElement, name)
      else if (child.nodeType === 3 && child.textContent.trim())
        texts.push(`${name}: ${child.textContent.trim().replace(/\d+s/, '')}`)
    }
  }
  const pages = [...phone.document.querySelectorAll('.page-view')] as HTMLElement[]
  pages.forEach((page) => addTexts(page, 'page'))
  return texts
}

/** Who sits where, by the number on his portrait. */
export const seatsOn = (phone: Phone) => {
  const faces = [...phone.document.querySelectorAll('.seat-face')] as HTMLElement[]
  return faces.flatMap((face) => {
    const [badge, portrait] = ['.badge', '.portrait'].map((part) =>
      face.querySelector(part)?.getAttribute('alt'),
    )
    return badge && portrait && isShown(face) && !face.closest('.sheet')
      ? `${badge} ${portrait}`
      : []
  })
}

/**
 * Closes what the player has opened, unless a result comes meanwhile; what follows the phase stays.
 * False when something keeps the back key from what lies below, like picks that would be lost.
 */
export const closePanels = async (
  phone: Phone,
  pass: (ms: number) => Promise<void>,
  isReading = () => false,
) => {
  let tries = 0
  for (; tries < 8 && !isReading() && phone.app.runBackHandler(); tries++) {
    // The back key goes no further than a sheet that follows the phase; a tap beside it does.
    phone.app.tapOutside()
    await pass(500)
  }
  // How a vote ended stays for a moment; who comes afterwards sees none of it.
  const vote = phone.document.querySelector('.vote-player > .close') as HTMLElement | null
  if (vote && phone.game.gameStatus !== 12000) {
    vote.click()
    await pass(500)
  }
  const cancel = controls(phone).find((element) => labelOf(element) === '取消')
  cancel?.click()
  if (cancel) await pass(500)
  return tries < 8
}

/** What only one of two screens says. */
export const difference = (one: readonly string[], other: readonly string[]) => {
  const unmatched = [...other]
  const onlyOne = one.filter((text) => {
    const at = unmatched.indexOf(text)
    if (at >= 0) unmatched.splice(at, 1)
    return at < 0
  })
  return [...onlyOne.map((text) => `- ${text}`), ...unmatched.map((text) => `+ ${text}`)]
}
