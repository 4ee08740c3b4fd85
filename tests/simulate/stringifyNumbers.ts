const fieldsToStringify = /^(?:is|has|have|can|bol|initiate)[A-Z]|(?:[sS]eqId|Result|Speech)$/
const listsToStringify = /^vote(?:True|False)$|(?:Seats|SeqList|PkData)$/

/** Whether a field must stay a number. If `isSvga` is a text, the app shows a gift differently. */
const mustStayNumber = (name: string) => name === 'isSvga'

/**
 * Turns the flags, seats and results in a reply or push into texts, as some servers send them.
 * Don't use the app's own list of such fields: the simulation must notice if that list lacks any.
 */
export const stringifyNumbers = (json: string) =>
  JSON.stringify(
    JSON.parse(json, (name, value: unknown) => {
      if (typeof value === 'number' && fieldsToStringify.test(name) && !mustStayNumber(name))
        return `${value}`
      return Array.isArray(value) && listsToStringify.test(name) ? value.map(String) : value
    }),
  )
