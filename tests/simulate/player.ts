import { type HTMLElement, PropertySymbol } from 'happy-dom'
import type { Chance } from './chance'
import type { Phone } from './phone'

/** Labels that `act` never taps, e.g. because they lead out of the game or change the room. */
const forbidden =
  /返回|观战|离开|退出|挂房|退房|邀请|分享|充值|购买|切换|举报|拉黑|静音|拼房|关注|私密|公开/

export const labelOf = (element: HTMLElement) =>
  (element.getAttribute('aria-label') || element.textContent).replace(/\s+/g, ' ').trim()

export const isShown = (element: HTMLElement) => {
  for (let part: HTMLElement | null = element; part; part = part.parentElement as HTMLElement)
    if (part.style?.display === 'none' || part.classList.contains('below')) return false
  return true
}

const isPanel =
  /(?:^| )(?:sheet|stop-mask|van-dialog|van-image-preview|van-toast|gift-banner|barrage)(?: |$)/

/** Returns visible buttons and everything that covers the page. Selectors would be too slow. */
export const partsOf = ({ document }: Phone) => {
  const parts: HTMLElement[] = []
  const read = (element: HTMLElement) => {
    const name = element.className
    // Skip pages that are covered or have just been replaced: they accept no taps.
    if (/(?:^| )(?:below|replaced)(?: |$)/.test(name)) return
    if (element.getAttribute('style')?.includes('display: none')) return
    if (element.localName === 'button' || (name && isPanel.test(name))) parts.push(element)
    for (const child of element[PropertySymbol.elementArray]) read(child as HTMLElement)
  }
  read(document.body)
  return parts
}

/** Returns the panel that covers the page and gets all taps; undefined if there is none. */
const topPanel = (parts: readonly HTMLElement[]) => {
  const find = (name: string) =>
    parts.filter(({ classList }) => classList.contains(name) && !classList.contains('leaving'))
  const zIndex = (sheet: HTMLElement) => Number(sheet.style.zIndex)
  const [sheet] = find('sheet').sort((a, b) => zIndex(b) - zIndex(a))
  const isAlone = sheet?.classList.contains('full') || find('stop-mask').length
  return find('van-dialog')[0] ?? find('van-image-preview')[0] ?? (isAlone ? sheet : undefined)
}

/** Returns all controls that accept taps now. */
export const controls = (phone: Phone) => {
  const parts = partsOf(phone)
  const cover = topPanel(parts)
  return parts.filter(
    (element) =>
      (!cover || cover.contains(element)) &&
      phone.takesTaps(element) &&
      !element.hasAttribute('disabled') &&
      // Skip the player's own notes, which a new phone doesn't have, and the button that closes a
      // vote: the player couldn't open the vote again.
      !element.closest('.leaving, .tab-bar.gone, .seat-notes, .guess-tags') &&
      !element.matches('.vote-player > .close') &&
      // A sheet that has just opened ignores taps.
      !element.closest('.sheet')?.querySelector(':scope > .pane'),
  )
}

/** Whether the player is picking seats: then a shade darkens the room behind the seats. */
export const isPickingSeats = ({ document }: Phone) => !!document.querySelector('.shade')

/** Returns how likely a control is tapped: moves in the game often, gifts and profiles rarely. */
const tapWeight = ({ game }: Phone, element: HTMLElement, picksSeats: boolean) => {
  if (element.closest('.gifts, .user-card')) return 1
  if (element.closest('.ready-bottom, .turn-buttons, .hand-cards, .sheet, .room-button')) return 12
  if (!element.classList.contains('face')) return 0.5
  return picksSeats || game.skillSelection || game.showVoteModal ? 12 : 0.5
}

export const isInRoom = ({ app }: Phone) => /game.?$/.test(app.pageStack().at(-1) ?? '')

/** Taps a random control or goes back, and returns a description; undefined if it did neither. */
export const act = async (phone: Phone, chance: Chance): Promise<string | undefined> => {
  if (!isInRoom(phone)) {
    await phone.app.navigateBack()
    return 'back to the room'
  }
  // Going back only closes panels that the player has opened. Do it now and then.
  if (chance() < 0.25 && phone.app.runBackHandler()) return 'goes back'
  const picksSeats = isPickingSeats(phone)
  const choices = controls(phone)
    .filter((element) => !forbidden.test(labelOf(element)))
    .map((element) => ({ element, weight: tapWeight(phone, element, picksSeats) }))
  let mark = chance() * choices.reduce((sum, { weight }) => sum + weight, 0)
  const { element } = choices.find(({ weight }) => (mark -= weight) < 0) ?? {}
  if (!element) return
  const label = labelOf(element).slice(0, 30)
  element.click()
  return `tap "${label}" ${element.className || element.parentElement!.className}`
}
