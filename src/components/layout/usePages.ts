import { computed, readonly, ref, shallowRef } from 'vue'
import { refusalText } from '@/controls/refusalText'
import type { ApiReply } from '@/records'
import { useLatest } from '@/utils/useLatest'

export interface Page<Row> {
  readonly rows: readonly Row[]
  readonly isLast: boolean
}

interface Options<Row> {
  /**
   * Loads a page. If that fails, rejects, or resolves with undefined or with the reply of the server
   * that refused the request.
   */
  readonly load: (page: number) => Promise<Page<Row> | ApiReply | undefined>
  readonly idOf: (row: Row) => unknown
}

const isPage = <Row>(found: Page<Row> | ApiReply | undefined): found is Page<Row> =>
  !!found && 'rows' in found

/**
 * Adds loaded rows to a list. Rows that are already in the list are updated and keep their place.
 */
const merge = <Row>(old: readonly Row[], loaded: readonly Row[], idOf: (row: Row) => unknown) => [
  ...new Map([...old, ...loaded].map((row) => [idOf(row), row])).values(),
]

/**
 * A list that loads page by page. The first page replaces the rows, later pages are added to them.
 * If a page can't be loaded, the rows stay, and `loadMore` requests that page again. Replies to
 * outdated requests are dropped.
 */
export const usePages = <Row>({ load, idOf }: Options<Row>) => {
  const rows = shallowRef<readonly Row[]>([])
  /** Number of the page that was loaded last; 0 = none yet. */
  const page = ref(0)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** The server's message if it refused the failed request; undefined if no reply arrived. */
  const failure = ref<string>()
  const isLast = ref(false)
  /** Page that `loadPage` requested last. After a failure, `loadMore` requests it again. */
  let requestedPage = 0
  const markLatest = useLatest()

  /**
   * Loads a page. The `rows` of the result are all rows that the list will show, not only the new
   * ones. If loading fails, does the same as `load`; also rejects if a row is null.
   */
  const loadRows = async (wanted: number) => {
    const found = await load(wanted)
    if (!isPage(found)) return found
    return { ...found, rows: merge(wanted === 1 ? [] : rows.value, found.rows, idOf) }
  }

  /** Loads all pages up to `last`. Resolves with undefined or rejects if one of them fails. */
  const loadUpTo = async (last: number): Promise<Page<Row> | undefined> => {
    const wanted = Array.from({ length: last }, (_, index) => load(index + 1))
    let all: Page<Row> | undefined
    for (const found of await Promise.all(wanted)) {
      if (!isPage(found)) return
      all = { ...found, rows: merge(all?.rows ?? [], found.rows, idOf) }
    }
    return all
  }

  const loadPage = async (wanted: number) => {
    const isWanted = markLatest()
    requestedPage = wanted
    isLoading.value = true
    hasFailed.value = false
    const found = await loadRows(wanted).catch(() => undefined)
    if (!isWanted()) return
    isLoading.value = false
    hasFailed.value = !isPage(found)
    if (!isPage(found)) return void (failure.value = refusalText(found))
    rows.value = found.rows
    page.value = wanted
    isLast.value = found.isLast
  }

  return {
    rows,
    page: readonly(page),
    isLoading: readonly(isLoading),
    hasFailed: readonly(hasFailed),
    failure: readonly(failure),
    isLast: computed(() => isLast.value && !hasFailed.value),
    /** Loads the first page again. The present rows stay until the reply arrives. */
    reload: () => loadPage(1),
    /**
     * Reloads all pages that were loaded, and then replaces all rows at once, so that the list
     * doesn't become shorter in between. If a request fails, the rows stay as they are.
     */
    async reloadAll() {
      if (!page.value) return loadPage(1)
      const isWanted = markLatest()
      isLoading.value = true
      const found = await loadUpTo(page.value).catch(() => undefined)
      if (!isWanted()) return
      isLoading.value = false
      if (!found) return
      hasFailed.value = false
      rows.value = found.rows
      isLast.value = found.isLast
    },
    /** Reloads the page that was loaded last: it may have got new rows. */
    reloadLast: () => loadPage(Math.max(1, page.value)),
    loadMore: async () => {
      if (isLoading.value) return
      if (hasFailed.value) await loadPage(requestedPage)
      else if (!isLast.value) await loadPage(page.value + 1)
    },
    /** Removes all rows, and drops pending replies. */
    clear() {
      markLatest()
      isLoading.value = false
      rows.value = []
      page.value = 0
      hasFailed.value = isLast.value = false
    },
  }
}

export type Pages<Row> = ReturnType<typeof usePages<Row>>
