import { Clipboard } from '@capacitor/clipboard'

/** Copies a text where the browser blocks the clipboard, e.g. without HTTPS in a home network. */
const copySelection = (text: string) => {
  const field = document.createElement('textarea')
  field.value = text
  field.style.cssText = 'position:fixed;opacity:0'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

export const clipboard = {
  /** Resolves with true if the text was copied. */
  set: (text: string): Promise<boolean> =>
    Clipboard.write({ string: text }).then(
      () => true,
      () => copySelection(text),
    ),
}
