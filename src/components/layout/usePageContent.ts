import { computed, shallowReactive } from 'vue'
import { refusalText } from '@/controls/refusalText'
import { type AcceptedReply, type ApiReply, isAccepted } from '@/records'

/** Content of a page, or of one of its tabs. */
interface Content<Reply> {
  reply?: Reply
  /** Number of the request to which `reply` belongs, and of the last request; 0 = none yet. */
  repliedRequest: number
  lastRequest: number
  /** Whether the last request has failed. */
  hasFailed: boolean
  /** The server's message if it refused the last request; undefined if no reply arrived. */
  failure?: string
}

/**
 * Lets a page load its content, and show `PageState` until the content has arrived:
 *
 *     const { reply, pageState, load } = usePageContent(() => $API.goods.getGoodsList())
 *     void load()
 *     <PageState v-if="!reply" v-bind="pageState" @retry="load" />
 *
 * `reply` is the last accepted reply. It stays while the page reloads, and if that fails. On a page
 * with tabs, `openTab` returns the open tab: each tab has its own reply.
 */
export const usePageContent = <Reply extends ApiReply>(
  request: () => Promise<Reply | undefined>,
  openTab: () => unknown = () => undefined,
) => {
  const contents = new Map<unknown, Content<AcceptedReply<Reply>>>()
  const openContent = () => {
    const tab = openTab()
    const content =
      contents.get(tab) ??
      shallowReactive<Content<AcceptedReply<Reply>>>({
        repliedRequest: 0,
        lastRequest: 0,
        hasFailed: false,
      })
    contents.set(tab, content)
    return content
  }

  const load = async () => {
    const content = openContent()
    const number = ++content.lastRequest
    content.hasFailed = false
    const reply = await request().catch(() => undefined)
    if (!isAccepted(reply)) {
      if (number !== content.lastRequest) return
      content.hasFailed = true
      content.failure = refusalText(reply)
    } else if (number > content.repliedRequest) {
      // An older reply counts until a newer one has arrived: the newer one may get lost.
      content.repliedRequest = number
      content.reply = reply
    }
  }

  return {
    reply: computed(() => openContent().reply),
    /** Props for `PageState`. After an accepted reply, the state is "empty". */
    pageState: computed(() => {
      const { reply, hasFailed, failure } = openContent()
      const state = reply ? 'empty' : hasFailed ? 'failed' : 'loading'
      return { state, failure } as const
    }),
    /** Loads the content of the open tab, or reloads it. */
    load,
  }
}
