import { Clipboard } from '@capacitor/clipboard'

/** For pages that a browser doesn't trust with its clipboard, such as those of a home network. */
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
  /** True when the text was copied. */
  set: (text: string): Promise<boolean> =>
    Clipboard.write({ string: text }).then(
      () => true,
      () => copySelection(text),
    ),
}
