import { allowMultipleToast, showToast, type ToastWrapperInstance } from 'vant'
import 'vant/es/toast/style/index'
import { shallowRef, watch } from 'vue'
import { addBackHandler } from './backHandlers'
import { importWithRetry } from './lazy'
import { topPageGoes } from './stack'

// A toast and the loading indicator are two things: neither may close the other.
allowMultipleToast()

const teleport = '#frame'
let shownToast: ToastWrapperInstance | undefined

export interface ToastOptions {
  readonly duration?: number
  readonly icon?: 'none' | 'success'
}

/** The library calls a toast a dialog, which would need a name: it only tells something. */
const announce = () =>
  setTimeout(() => {
    const shown = globalThis.document?.querySelectorAll('.van-toast') ?? []
    shown.forEach((element) => element.setAttribute('role', 'status'))
  })

/** So long a text fades. ms */
const fadeTime = 300
/** When the last text will have gone. */
let goneAt = 0
/** ms */
export const toastTime = () => Math.max(0, goneAt - Date.now())

/** Shows a short text; the newest replaces the last. */
export const toast = (text: string, { duration = 2000, icon = 'none' }: ToastOptions = {}) => {
  shownToast?.close()
  goneAt = text ? Date.now() + duration + fadeTime : 0
  if (!text) return
  shownToast = showToast({
    message: text,
    duration,
    type: icon === 'success' ? 'success' : 'text',
    teleport,
    wordBreak: 'break-word',
  })
  announce()
}

interface Wait {
  readonly text: string
  readonly blocks: boolean
}

/** What is waited for, the newest last. One sign tells of it: several would lie over each other. */
const waits = shallowRef<readonly Wait[]>([])
watch(
  [() => waits.value.at(-1)?.text, () => waits.value.some(({ blocks }) => blocks)],
  ([message, forbidClick], _, onCleanup) => {
    if (message === undefined) return
    const sign = showToast({ type: 'loading', message, duration: 0, forbidClick, teleport })
    announce()
    onCleanup(() => sign.close())
  },
  { flush: 'sync' },
)

/**
 * Says what is waited for until the function that it returns is called. Nothing can be tapped
 * meanwhile, unless it only tells of something that nobody has to wait for.
 */
export const showWaiting = (text: string, { blocks = true } = {}) => {
  const wait = { text, blocks }
  waits.value = [...waits.value, wait]
  return () => void (waits.value = waits.value.filter((other) => other !== wait))
}

let endLoading = () => {}

/** The one loading indicator of the app. */
export const showLoading = (text = '加载中') => {
  endLoading()
  endLoading = showWaiting(text)
}

export const hideLoading = () => endLoading()

/** A slower server gets the player told that his tap was taken. ms */
const messageDelay = 400

/**
 * Gives the answer, and says meanwhile what the player waits for. Where he may do something else until
 * then, the sign goes with the page.
 */
export const whileWaiting = async <T>(
  text: string,
  answer: Promise<T>,
  { blocks = true } = {},
): Promise<T> => {
  let close = () => {}
  const waiting = setTimeout(() => (close = showWaiting(text, { blocks })), messageDelay)
  const end = () => {
    clearTimeout(waiting)
    close()
  }
  if (!blocks) void topPageGoes().then(end)
  return answer.finally(end)
}

export interface ModalOptions {
  readonly title?: string
  readonly content?: string
  readonly confirmText?: string
  readonly cancelText?: string
  readonly showCancel?: boolean
  /**
   * When it settles the question is of no use any more and goes, as if cancelled. Otherwise it goes
   * with the page on which it was asked; "never" = it stays, whatever page is open.
   */
  readonly until?: Promise<void> | 'never'
}

/** The first picture asks nothing. */
export const importDialog = () => importWithRetry(() => import('./vantDialog'))

let lastModal: Promise<unknown> = Promise.resolve()

/** Asks with one or two buttons; true when the player confirmed. A second one waits its turn. */
export const modal = (options: ModalOptions): Promise<boolean> => {
  const { title, content, confirmText = '确定', cancelText = '取消', showCancel = true } = options
  const { until = topPageGoes() } = options
  let isOver = false
  const end = until === 'never' ? undefined : until.then(() => (isOver = true))
  const answer = lastModal.then(async () => {
    const { closeDialog, showDialog } = await importDialog()
    if (isOver) return false
    // A question waits for its answer: the page behind it must not go.
    const removeBackHandler = addBackHandler(() => {})
    let isOpen = true
    const choice = showDialog({
      title,
      message: content,
      confirmButtonText: confirmText,
      cancelButtonText: cancelText,
      showCancelButton: showCancel,
      closeOnPopstate: false,
      // The next one waits until quick taps are over, too.
      destroyOnClose: true,
      teleport,
    }).then(
      () => true,
      () => false,
    )
    const withdrawal = end?.then(() => {
      if (isOpen) closeDialog()
      return false
    })
    return Promise.race(withdrawal ? [choice, withdrawal] : [choice]).finally(() => {
      isOpen = false
      removeBackHandler()
    })
  })
  lastModal = answer
  return answer
}
