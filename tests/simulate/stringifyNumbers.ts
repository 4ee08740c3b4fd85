const numberFields = /^(?:is|has|have|can|bol|initiate)[A-Z]|(?:[sS]eqId|Result|Speech)$/
const listFields = /^vote(?:True|False)$|(?:Seats|SeqList|PkData)$/

/** In this field a text means something else than its number. */
const mustStayNumber = (name: string) => name === 'isSvga'

/**
 * An answer or push whose flags, seats and results are texts, as other servers send them. What they
 * are called is told here once more: what the app knows of it is what a run puts to the test.
 */
export const stringifyNumbers = (json: string) =>
  JSON.stringify(
    JSON.parse(json, (name, value: unknown) => {
      if (typeof value === 'number' && numberFields.test(name) && !mustStayNumber(name))
        return `${value}`
      return Array.isArray(value) && listFields.test(name) ? value.map(String) : value
    }),
  )
