import { ActionSheet } from 'vant'
import 'vant/es/action-sheet/style/index'
import { showPopUp } from './popUp'

/** Lets the player pick from a list; the index, or -1 when he cancelled or left the page. */
export const actionSheet = async (
  items: readonly (string | { readonly name: string; readonly icon: string })[],
): Promise<number> => {
  let picked = -1
  // The second tap of a quick finger must not choose what has just come under it.
  let isOpened = false
  const sheet = showPopUp(ActionSheet, {
    actions: items.map((item) => (typeof item === 'string' ? { name: item } : item)),
    cancelText: '取消',
    transitionAppear: true,
    onOpened: () => (isOpened = true),
    onSelect(_: unknown, index: number) {
      if (!isOpened) return
      picked = index
      sheet.close()
    },
    'onUpdate:show': () => isOpened && sheet.close(),
  })
  await sheet.closed
  return picked
}
