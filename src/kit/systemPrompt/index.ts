/*
 * Shows a simulated dialog over the element with the id `frame`, or over the body if there is
 * none, and turns the player's answer into a promise. The buttons and the back handler all end in
 * `close`, which removes the handler and the overlay before it resolves.
 */
import { addBackHandler } from '../backHandlers'
import './systemPrompt.css'

export interface SystemPrompt {
  /** The system or app that shows the prompt, with the icon and colour that players know. */
  readonly from: { readonly name: string; readonly icon: string; readonly colour: string }
  readonly title: string
  readonly detail?: string
  readonly picture?: string
  readonly note?: string
  readonly confirm: string
  readonly cancel?: string
}

/**
 * `className` is a suffix: "-card" gives the class `kit-prompt-card`, and "" gives `kit-prompt`.
 * The text is set as `textContent`, so markup in it appears as plain characters.
 */
const element = (className: string, text = '', tag = 'div') =>
  Object.assign(document.createElement(tag), {
    className: `kit-prompt${className}`,
    textContent: text,
  })

/**
 * Returns an array for the caller to spread, so that no empty box is added if there is neither
 * detail nor picture.
 */
const detailOf = ({ detail, picture }: SystemPrompt) => {
  if (!detail && !picture) return []
  const box = element('-detail')
  if (picture) box.append(Object.assign(new Image(), { src: picture, alt: '' }))
  box.append(detail ?? '')
  return [box]
}

/** Simulates a dialog of the system or another app. Resolves with true if the player confirms. */
export const simulateSystemPrompt = (prompt: SystemPrompt): Promise<boolean> =>
  new Promise((resolve) => {
    const { from, title, note, confirm, cancel } = prompt
    const overlay = element('')
    const card = element('-card')
    const head = element('-head')
    const badge = element('-badge', from.icon)
    const buttons = element('-buttons')
    // Uses `removeBackHandler`, which is set below, so `addBackHandler` must not call its handler
    // at once.
    const close = (confirmed: boolean) => {
      removeBackHandler()
      overlay.remove()
      resolve(confirmed)
    }
    const removeBackHandler = addBackHandler(() => close(false))
    const button = (text: string, confirmed: boolean) => {
      const key = element('-button', text, 'button')
      key.onclick = () => close(confirmed)
      return key
    }
    overlay.style.setProperty('--kit-prompt-colour', from.colour)
    badge.style.background = from.colour
    head.append(badge, from.name)
    if (cancel) buttons.append(button(cancel, false))
    buttons.append(button(confirm, true))
    card.append(head, element('-title', title), ...detailOf(prompt))
    if (note) card.append(element('-note', note))
    card.append(buttons)
    overlay.append(card)
    ;(document.getElementById('frame') ?? document.body).append(overlay)
  })
