/** Number of digits in the longest phone numbers. */
export const longestNumber = 11

/**
 * Returns the digits of a typed or pasted phone number, at most 11. Numbers from a contact list may
 * contain spaces, hyphens, invisible characters and the dialling code `region`, which is removed.
 */
export const numberIn = (text: string, region: string) => {
  const digits = text.replace(/\D/g, '')
  const isWhole = /^\D*\+/.test(text) || digits.length > longestNumber
  const code = new RegExp(`^(00)?${region.replace(/\D/g, '')}`)
  return (isWhole ? digits.replace(code, '') : digits).slice(0, longestNumber)
}
