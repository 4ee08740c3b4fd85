import type { HTMLElement } from 'happy-dom'
import { type Chance } from './chance'
import type { Phone } from './phone'

/** These lead out of the game, or change the room for everybody. */
const forbidden = /返回|观战|离开|退出|邀请|分享|充值|购买|切换|举报|拉黑|静音|拼房|关注|私密|公开/

export const labelOf = (element: HTMLElement) =>
  (element.getAttribute('aria-label') || element.textContent).replace(/\s+/g, ' ').trim()

export const isShown = (element: HTMLElement) => {
  for (let part: HTMLElement | null = element; part; part = part.parentElement as HTMLElement)
    if (part.style?.display === 'none' || part.classList.contains('below')) return false
  return true
}

/** What lies over the page and takes the taps: everything else can only be tapped around it. */
const cover = ({ document }: Phone) => {
  const find = (selector: string) =>
    ([...document.querySelectorAll(selector)] as HTMLElement[]).filter(isShown)
  const level = (sheet: HTMLElement) => Number(sheet.style.getPropertyValue('--level'))
  const [sheet] = find('.sheet:not(.leaving)').sort((a, b) => level(b) - level(a))
  const isAlone = sheet?.classList.contains('full') || find('.stop-mask').length
  return find('.van-dialog')[0] ?? (isAlone ? sheet : undefined)
}

/** All that a tap would do something to. */
export const controls = (phone: Phone) => {
  const within = cover(phone) ?? phone.document
  const all = [...within.querySelectorAll('button, .stop-mask, [role=button]')] as HTMLElement[]
  return all.filter(
    (element) =>
      phone.takesTaps(element) &&
      !element.hasAttribute('disabled') &&
      // A fresh client knows no notes of the player's own.
      !element.closest('.leaving, .tab-bar, .seat-notes, .guess-tags') &&
      // It opens no second time.
      !element.matches('.vote-player > .close') &&
      // A sheet that has just opened takes no taps yet.
      !element.closest('.sheet')?.querySelector(':scope > .pane') &&
      isShown(element),
  )
}

/** How likely somebody who plays to win taps it: his moves come first, gifts and profiles rarely. */
const appeal = (phone: Phone, element: HTMLElement) => {
  if (element.closest('.gifts, .user-card')) return 1
  if (element.closest('.ready-bottom, .turn-buttons, .hand-cards')) return 12
  if (element.closest('.sheet, .room-button')) return 12
  const choosesSeats =
    phone.document.querySelector('.shade') ?? (phone.game.skillSelection || phone.game.showVoteModal)
  if (element.classList.contains('face')) return choosesSeats ? 12 : 0.5
  return 0.5
}

/** Does what a player would do now; tells what it was. */
export const act = async (phone: Phone, chance: Chance): Promise<string | undefined> => {
  if (!/game.?$/.test(phone.app.pageStack().at(-1) ?? '')) {
    await phone.app.navigateBack()
    return 'back to the room'
  }
  // Panels that the player may close are those that he opened; he has seen enough soon.
  if (chance() < 0.25 && phone.app.backFromCover()) return 'back key'
  const choices = controls(phone)
    .filter((element) => !forbidden.test(labelOf(element)))
    .map((element) => ({ element, weight: appeal(phone, element) }))
  let mark = chance() * choices.reduce((sum, { weight }) => sum + weight, 0)
  const { element } = choices.find(({ weight }) => (mark -= weight) < 0) ?? {}
  if (!element) return
  const label = labelOf(element).slice(0, 30)
  element.click()
  return `tap "${label}" ${element.className || element.parentElement!.className}`
}
