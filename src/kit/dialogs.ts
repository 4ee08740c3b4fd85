import { allowMultipleToast, showToast, type ToastWrapperInstance } from 'vant'
import 'vant/es/toast/style/index'
import { shallowRef, watch } from 'vue'
import { addBackHandler } from './backHandlers'
import { importWithRetry } from './lazy'
import { untilTopPageChanges } from './stack'

// Allow a toast and the loading indicator at the same time: otherwise one would close the other.
allowMultipleToast()

const teleport = '#frame'
let shownToast: ToastWrapperInstance | undefined

export interface ToastOptions {
  readonly duration?: number
  readonly icon?: 'none' | 'success'
}

/** Marks toasts as messages for screen readers. Vant marks them as dialogs, which need a name. */
const markToastsAsStatus = () =>
  setTimeout(() => {
    const shown = globalThis.document?.querySelectorAll('.van-toast') ?? []
    shown.forEach((element) => element.setAttribute('role', 'status'))
  })

/** Time that a toast takes to fade out, in ms. */
const fadeTime = 300
/** Time at which the last toast will have disappeared. */
let toastEnd = 0
/** Returns the time until the last toast has disappeared, in ms. */
export const toastTime = () => Math.max(0, toastEnd - Date.now())

/** Shows a short message in place of the previous one. "" only closes the previous one. */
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
  markToastsAsStatus()
}

interface LoadingText {
  readonly text: string
  readonly blocks: boolean
}

/** Texts about what the app is waiting for. Only the last one is shown: several would overlap. */
const loadingTexts = shallowRef<readonly LoadingText[]>([])
watch(
  [() => loadingTexts.value.at(-1)?.text, () => loadingTexts.value.some(({ blocks }) => blocks)],
  ([message, forbidClick], _, onCleanup) => {
    if (message === undefined) return
    const indicator = showToast({ type: 'loading', message, duration: 0, forbidClick, teleport })
    markToastsAsStatus()
    onCleanup(() => indicator.close())
  },
  { flush: 'sync' },
)

/**
 * Shows a loading indicator with `text` until the returned function is called. If `blocks` is true,
 * the player can't tap anything in the meantime.
 */
export const showWaiting = (text: string, { blocks = true } = {}) => {
  const wait = { text, blocks }
  loadingTexts.value = [...loadingTexts.value, wait]
  return () => void (loadingTexts.value = loadingTexts.value.filter((other) => other !== wait))
}

let endLoading = () => {}

/** Shows the app's general loading indicator until `hideLoading` is called. */
export const showLoading = (text = '加载中') => {
  endLoading()
  endLoading = showWaiting(text)
}

export const hideLoading = () => endLoading()

/** Delay before the indicator is shown for a slow request, in ms. */
const indicatorDelay = 400

/**
 * Resolves with the reply. Shows `text` if the reply takes longer than `indicatorDelay`. If
 * `blocks` is false, the text also disappears when another page is on top.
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
   * Promise that closes the dialog when it resolves, as if the player had cancelled. By default,
   * the dialog closes when another page is on top; "never" = it stays open on any page.
   */
  readonly until?: Promise<void> | 'never'
}

/** Loads the code of dialogs. It is separate, because the first screen needs no dialog. */
export const importDialog = () => importWithRetry(() => import('./vantDialog'))

let lastModal: Promise<unknown> = Promise.resolve()

/** Shows a dialog after earlier ones are closed. Resolves with true if the player confirms. */
export const modal = (options: ModalOptions): Promise<boolean> => {
  const { title, content, confirmText = '确定', cancelText = '取消', showCancel = true } = options
  const { until = untilTopPageChanges() } = options
  let isObsolete = false
  const obsolete = until === 'never' ? undefined : until.then(() => (isObsolete = true))
  const answer = lastModal.then(async () => {
    const { closeDialog, showDialog } = await importDialog()
    if (isObsolete) return false
    // Going back does nothing while the dialog is open: the player must choose a button.
    const removeBackHandler = addBackHandler(() => {})
    let isOpen = true
    const choice = showDialog({
      title,
      message: content,
      confirmButtonText: confirmText,
      cancelButtonText: cancelText,
      showCancelButton: showCancel,
      closeOnPopstate: false,
      // Create new elements for each dialog. Reused ones may accept quick taps that were meant for
      // the page below; new ones ignore such taps at first, see `vantDialog.css`.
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
