import { allowMultipleToast, showToast, type ToastWrapperInstance } from 'vant'
import 'vant/es/toast/style/index'
import { shallowRef, watch } from 'vue'
import { addBackHandler } from './backHandlers'
import { importWithRetry } from './lazy'
import { untilTopPageChanges } from './stack'

// A toast and the loading indicator are two things: neither may close the other.
allowMultipleToast()

const teleport = '#frame'
let shownToast: ToastWrapperInstance | undefined

export interface ToastOptions {
  readonly duration?: number
  readonly icon?: 'none' | 'success'
}

/** The library calls a toast a dialog, which would need a name: it only tells something. */
const setStatusRole = () =>
  setTimeout(() => {
    const shown = globalThis.document?.querySelectorAll('.van-toast') ?? []
    shown.forEach((element) => element.setAttribute('role', 'status'))
  })

/** So long a text fades. ms */
const fadeTime = 300
/** When the last text will have gone. */
let toastEnd = 0
/** ms */
export const toastTime = () => Math.max(0, toastEnd - Date.now())

/** Shows a short text; the newest replaces the last. */
export const toast = (text: string, { duration = 2000, icon = 'none' }: ToastOptions = {}) => {
  shownToast?.close()
  toastEnd = text ? Date.now() + duration + fadeTime : 0
  if (!text) return
  shownToast = showToast({
    message: text,
    duration,
    type: icon === 'success' ? 'success' : 'text',
    teleport,
    wordBreak: 'break-word',
  })
  setStatusRole()
}

interface WaitingText {
  readonly text: string
  readonly blocks: boolean
}

/** What is waited for, the newest last. One sign tells of it: several would lie over each other. */
const waitingTexts = shallowRef<readonly WaitingText[]>([])
watch(
  [() => waitingTexts.value.at(-1)?.text, () => waitingTexts.value.some(({ blocks }) => blocks)],
  ([message, forbidClick], _, onCleanup) => {
    if (message === undefined) return
    const indicator = showToast({ type: 'loading', message, duration: 0, forbidClick, teleport })
    setStatusRole()
    onCleanup(() => indicator.close())
  },
  { flush: 'sync' },
)

/**
 * Says what is waited for until the function that it returns is called. Nothing can be tapped
 * meanwhile, unless it only tells of something that nobody has to wait for.
 */
export const showWaiting = (text: string, { blocks = true } = {}) => {
  const wait = { text, blocks }
  waitingTexts.value = [...waitingTexts.value, wait]
  return () => void (waitingTexts.value = waitingTexts.value.filter((other) => other !== wait))
}

let endLoading = () => {}

/** The one loading indicator of the app. */
export const showLoading = (text = '加载中') => {
  endLoading()
  endLoading = showWaiting(text)
}

export const hideLoading = () => endLoading()

/** A slower server gets the player told that his tap was taken. ms */
const indicatorDelay = 400

/**
 * Gives the answer, and says meanwhile what the player waits for. Where he may do something else until
 * then, the sign goes with the page.
 */
export const whileWaiting = async <T>(
  text: string,
  reply: Promise<T>,
  { blocks = true } = {},
): Promise<T> => {
  let close = () => {}
  const waiting = setTimeout(() => (close = showWaiting(text, { blocks })), indicatorDelay)
  const end = () => {
    clearTimeout(waiting)
    close()
  }
  if (!blocks) void untilTopPageChanges().then(end)
  return reply.finally(end)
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
  const { until = untilTopPageChanges() } = options
  let isObsolete = false
  const obsolete = until === 'never' ? undefined : until.then(() => (isObsolete = true))
  const answer = lastModal.then(async () => {
    const { closeDialog, showDialog } = await importDialog()
    if (isObsolete) return false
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
    const closedUnanswered = obsolete?.then(() => {
      if (isOpen) closeDialog()
      return false
    })
    return Promise.race(closedUnanswered ? [choice, closedUnanswered] : [choice]).finally(() => {
      isOpen = false
      removeBackHandler()
    })
  })
  lastModal = answer
  return answer
}
