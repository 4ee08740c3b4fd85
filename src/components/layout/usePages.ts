import { computed, readonly, ref, shallowRef } from 'vue'
import { useLatest } from '@/utils/useLatest'

export interface Page<Row> {
  readonly rows: readonly Row[]
  readonly isLast: boolean
}

interface Options<Row> {
  /** Gives nothing when the server refused, and rejects without an answer. */
  readonly load: (page: number) => Promise<Page<Row> | undefined>
  readonly idOf: (row: Row) => unknown
}

/** Rows that are there already take what is new about them and keep their place. */
const merge = <Row>(old: readonly Row[], loaded: readonly Row[], idOf: (row: Row) => unknown) => [
  ...new Map([...old, ...loaded].map((row) => [idOf(row), row])).values(),
]

/**
 * A list that loads on when the player reaches its end. One page is asked for at a time, and an
 * answer that the player no longer waits for changes nothing. The first page replaces the list,
 * others join it. A failure leaves what is shown; `more` then asks for the same page again.
 */
export const usePages = <Row>({ load, idOf }: Options<Row>) => {
  const rows = shallowRef<readonly Row[]>([])
  /** The page that was loaded last; 0 before the first one. */
  const page = ref(0)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const isLast = ref(false)
  /** The page that was asked for last; after a failure it is still to come. */
  let requestedPage = 0
  const dropEarlier = useLatest()

  /** The list as it is with that page. A row that is none makes the answer a failure. */
  const loadRows = async (wanted: number) => {
    const found = await load(wanted)
    return found && { ...found, rows: merge(wanted === 1 ? [] : rows.value, found.rows, idOf) }
  }

  /** The pages up to this one, if all of them came. */
  const loadUpTo = async (last: number): Promise<Page<Row> | undefined> => {
    const wanted = Array.from({ length: last }, (_, index) => load(index + 1))
    let all: Page<Row> | undefined
    for (const found of await Promise.all(wanted)) {
      if (!found) return
      all = { ...found, rows: merge(all?.rows ?? [], found.rows, idOf) }
    }
    return all
  }

  const loadPage = async (wanted: number) => {
    const isWanted = dropEarlier()
    requestedPage = wanted
    isLoading.value = true
    hasFailed.value = false
    const found = await loadRows(wanted).catch(() => undefined)
    if (!isWanted()) return
    isLoading.value = false
    hasFailed.value = !found
    if (!found) return
    rows.value = found.rows
    page.value = wanted
    isLast.value = found.isLast
  }

  return {
    rows,
    page: readonly(page),
    isLoading: readonly(isLoading),
    hasFailed: readonly(hasFailed),
    isLast: computed(() => isLast.value && !hasFailed.value),
    /** Begins anew; what is shown stays until the answer. */
    reload: () => loadPage(1),
    /**
     * Asks for all pages that are there: each row is up to date and keeps its place. A failure leaves
     * what is shown.
     */
    async renew() {
      if (!page.value) return loadPage(1)
      const isWanted = dropEarlier()
      isLoading.value = true
      const found = await loadUpTo(page.value).catch(() => undefined)
      if (!isWanted()) return
      isLoading.value = false
      if (!found) return
      hasFailed.value = false
      rows.value = found.rows
      isLast.value = found.isLast
    },
    /** Asks for the last page again, to which rows may have come. */
    refresh: () => loadPage(Math.max(1, page.value)),
    more: async () => {
      if (isLoading.value) return
      if (hasFailed.value) await loadPage(requestedPage)
      else if (!isLast.value) await loadPage(page.value + 1)
    },
    /** Forgets the rows, and an answer that is still on its way. */
    clear() {
      dropEarlier()
      isLoading.value = false
      rows.value = []
      page.value = 0
      hasFailed.value = isLast.value = false
    },
  }
}

export type Pages<Row> = ReturnType<typeof usePages<Row>>
