const ofOne = /^(?:is|has|have|can|bol|initiate)[A-Z]|(?:[sS]eqId|Result|Speech)$/
const ofMany = /^vote(?:True|False)$|(?:Seats|SeqList|PkData)$/

/** In this field a text means something else than its number. */
const isApart = (name: string) => name === 'isSvga'

/**
 * An answer or push whose flags, seats and results are texts, as other servers send them. What they
 * are called is told here once more: what the app knows of it is what a run puts to the test.
 */
export const withTexts = (json: string) =>
  JSON.stringify(
    JSON.parse(json, (name, value: unknown) => {
      if (typeof value === 'number' && ofOne.test(name) && !isApart(name)) return `${value}`
      return Array.isArray(value) && ofMany.test(name) ? value.map(String) : value
    }),
  )
