import type { HTMLElement } from 'happy-dom'
import type { Phone } from './phone'
import { controls, isPickingPlayers, isShown, labelOf } from './player'

/** Elements not to compare: they close by themselves, count seconds, or contain player input. */
const ignoredSelectors = [
  '.van-toast .gift-banner .barrage .medal .tips .captain-banner .flying-cards .deal-cards',
  '.count .clock .time .bar-button>b .leaving .guess .speak-button .take-back .revealed .start',
  '.sword.picked .sword-sheet>footer',
].flatMap((names) => names.split(' '))

/** Returns the visible texts of the top page with each element's class, except ignored ones. */
export const textsOn = (phone: Phone) => {
  const texts: string[] = []
  // Ignore badges of seats that are picked, but not confirmed: a new phone doesn't have them.
  const hidden = isPickingPlayers(phone) ? [...ignoredSelectors, '.sheet .badge'] : ignoredSelectors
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

/** Returns the number and the name of the player on each seat. */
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
 * Closes the panels that the player has opened, but not those that the game's phase has opened.
 * Stops if a result appears. Returns false if a panel stays open, e.g. because the player's choice
 * would be lost.
 */
export const closePanels = async (
  phone: Phone,
  pass: (ms: number) => Promise<void>,
  isReading = () => false,
) => {
  let tries = 0
  for (; tries < 8 && !isReading() && phone.app.runBackHandler(); tries++) {
    // Also tap outside: going back doesn't close panels that are below a panel of the phase.
    phone.app.handleTapOutside()
    await pass(500)
  }
  // The result of a vote stays open for a moment. Close it, because a new phone doesn't show it.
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

/** Returns texts that only one screen has: "-" = only the first, "+" = only the other one. */
export const difference = (one: readonly string[], other: readonly string[]) => {
  const unmatched = [...other]
  const onlyOne = one.filter((text) => {
    const at = unmatched.indexOf(text)
    if (at >= 0) unmatched.splice(at, 1)
    return at < 0
  })
  return [...onlyOne.map((text) => `- ${text}`), ...unmatched.map((text) => `+ ${text}`)]
}
